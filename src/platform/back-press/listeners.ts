type Entry = { listener: () => boolean }

/** Back listeners in a browser, newest last. Everything that is open has one. */
let entries: readonly Entry[] = []
let onChange = () => {}

export const isAnythingOpen = (): boolean => entries.length > 0

/** Calls the newest listener first. Returns whether one of them handled the press. */
export const callListeners = (): boolean => entries.toReversed().some(entry => entry.listener())

export function addListener(listener: () => boolean): () => void {
  const entry = { listener }
  change([...entries, entry])
  return () => change(entries.filter(other => other !== entry))
}

function change(next: readonly Entry[]): void {
  entries = next
  onChange()
}

/**
 * Calls `follow` now and whenever something opens or closes. The browser's history keeps an entry
 * for what is open.
 */
export function followWhatIsOpen(follow: () => void): () => void {
  onChange = follow
  follow()
  return () => {
    onChange = () => {}
  }
}
