import type { BackPress } from './types'

type Entry = { listener: () => boolean }

let entries: readonly Entry[] = []
let leavePage: (() => boolean) | null = null

const isTaken = () => entries.toReversed().some(entry => entry.listener())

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

/** As much of the browser's Navigation API as is needed here; older browsers lack it. */
type BrowserNavigation = {
  currentEntry: { index: number } | null
  addEventListener(type: 'navigate', listener: (event: NavigateEvent) => void): void
}
type NavigateEvent = Event & {
  navigationType: string
  userInitiated: boolean
  destination: { index: number }
}

const { navigation } = globalThis as { navigation?: BrowserNavigation }
navigation?.addEventListener('navigate', event => {
  const { navigationType, userInitiated, destination } = event
  const isBack =
    navigationType === 'traverse' && destination.index < (navigation.currentEntry?.index ?? 0)
  // The browser lets itself be held back once for each time that the page is touched.
  if (isBack && userInitiated && event.cancelable && isTaken()) event.preventDefault()
})

export const backPress: BackPress = {
  listen(listener) {
    const entry = { listener }
    entries = [...entries, entry]
    return () => {
      entries = entries.filter(other => other !== entry)
    }
  },
  listenForPage(listener) {
    leavePage = listener
    return () => {
      if (leavePage === listener) leavePage = null
    }
  },
  // Escape has been heard already.
  pressedInModal() {},
}
