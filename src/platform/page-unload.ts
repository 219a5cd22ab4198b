// When a page is left or reloaded, the browser aborts its requests and reads. Without this check,
// the app would record a lost connection or an unreadable file in its last moment.

let isLeft = false
globalThis.window?.addEventListener('pagehide', () => {
  isLeft = true
})
globalThis.window?.addEventListener('pageshow', () => {
  isLeft = false
})

export const isPageLeft = (): boolean => isLeft

/** Resolves at once, or when the user comes back to the page. */
export async function whenInUse(): Promise<void> {
  if (isLeft) await new Promise(resolve => addEventListener('pageshow', resolve, { once: true }))
}
