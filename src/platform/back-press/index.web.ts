import type { BackPress } from './types'

type Entry = { listener: () => boolean }

let entries: readonly Entry[] = []

window.addEventListener('keydown', event => {
  if (event.key !== 'Escape' || event.repeat || event.defaultPrevented) return
  // Escape also takes back a half-typed word of an input method, and closes an open dialog.
  if (event.isComposing || document.querySelector('dialog:modal')) return
  if (entries.toReversed().some(entry => entry.listener())) event.preventDefault()
})

export const backPress: BackPress = {
  listen(listener) {
    const entry = { listener }
    entries = [...entries, entry]
    return () => {
      entries = entries.filter(other => other !== entry)
    }
  },
}
