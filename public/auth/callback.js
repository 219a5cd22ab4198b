new BroadcastChannel('auth-callback').postMessage(location.href)
window.close()
