// The browser ends what a page was about to get when that is left or loaded anew. Told of that, the
// app would note a lost connection or an unreadable file in its last moment.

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
