import { addListener, isTaken } from './listeners'
import type { BackPress } from './types'

let leavePage: (() => boolean) | null = null

// Caught on its way down, for text fields keep their keys to themselves. Unit tests have no window.
globalThis.window?.addEventListener('keydown', onKeyDown, true)

function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.repeat) return
  // Escape also takes back a half-typed word of an input method, and closes an open dialog.
  if (event.isComposing || document.querySelector('dialog:modal')) return
  const field = event.target
  const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
  if (isField && !field.closest('[role="dialog"], [data-escape="leaves"]')) {
    // On a page, the phone's back button puts the keyboard away first. Where the whole page is for
    // typing, nothing would be left to do.
    field.blur()
    return
  }
  if (isTaken() || leavePage?.()) event.preventDefault()
}

export const backPress: BackPress = {
  // src/nav/browser-history.ts asks them when the browser itself goes back.
  listen: addListener,
  listenForPage(listener) {
    leavePage = listener
    return () => {
      if (leavePage === listener) leavePage = null
    }
  },
  // Escape has been heard already.
  pressedInModal() {},
}
