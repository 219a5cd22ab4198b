import type { BackPress } from './types'

type Entry = { listener: () => boolean }

let entries: readonly Entry[] = []

// Caught on its way down, for text fields keep their keys to themselves.
window.addEventListener('keydown', onKeyDown, true)

function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.repeat) return
  // Escape also takes back a half-typed word of an input method, and closes an open dialog.
  if (event.isComposing || document.querySelector('dialog:modal')) return
  const field = event.target
  const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
  if (isField && !field.closest('[role="dialog"]')) {
    // On a page, the phone's back button puts the keyboard away first.
    field.blur()
    return
  }
  if (entries.toReversed().some(entry => entry.listener())) event.preventDefault()
}

export const backPress: BackPress = {
  listen(listener) {
    const entry = { listener }
    entries = [...entries, entry]
    return () => {
      entries = entries.filter(other => other !== entry)
    }
  },
  // Escape has been heard already.
  pressedInModal() {},
}
