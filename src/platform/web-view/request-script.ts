/** Runs in a page on the phone and tells the app of what that asks for, also of what it has asked. */
export const requestScript = (path: string): string => `
new PerformanceObserver(requests => {
  for (const { name } of requests.getEntries())
    if (new URL(name).pathname === ${JSON.stringify(path)}) ReactNativeWebView.postMessage(name)
}).observe({ type: 'resource', buffered: true })
true`
