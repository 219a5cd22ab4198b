/** Gives a page in a frame what it would find on the phone. */
export const CHANNEL = `<script>
window.ReactNativeWebView = { postMessage: text => parent.postMessage(text, '*') }
addEventListener('message', ({ source, data }) => {
  if (source === parent) window[data.name]?.(data.message)
})
</script>`
