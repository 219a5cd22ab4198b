/** Gives a page in an iframe the messaging API that it has in Android's web view. */
export const CHANNEL = `<script>
window.ReactNativeWebView = { postMessage: text => parent.postMessage(text, '*') }
addEventListener('message', ({ source, data }) => {
  if (source === parent) window[data.name]?.(data.message)
})
</script>`
