// Shows the app when one of its notifications is clicked and tells it which one it was.
// It answers no requests and caches nothing, so that a new build is always seen at once.

self.addEventListener('install', () => self.skipWaiting())

self.addEventListener('notificationclick', event => {
  const { notification } = event
  notification.close()
  event.waitUntil(showApp({ id: notification.tag, ...notification.data }))
})

async function showApp(tap) {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const page = pages[0] ?? (await self.clients.openWindow('/'))
  // The browser holds the message back until the page's scripts have run.
  page?.postMessage({ notificationTap: tap })
  if (pages[0]) await page.focus()
}
