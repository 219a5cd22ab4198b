/** Returns a script that reports a page's requests to `path`, including earlier ones. */
export const requestScript = (path: string): string => `
new PerformanceObserver(requests => {
  for (const { name } of requests.getEntries())
    if (new URL(name).pathname === ${JSON.stringify(path)}) ReactNativeWebView.postMessage(name)
}).observe({ type: 'resource', buffered: true })
true`
