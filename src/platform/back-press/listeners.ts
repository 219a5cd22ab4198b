type Entry = { listener: () => boolean }

/** Who hears back presses in a browser, the newest last. Whatever is open listens. */
let entries: readonly Entry[] = []
let onChange = () => {}

export const isAnythingOpen = (): boolean => entries.length > 0

/** Asks the newest first, and says whether anybody took the press. */
export const isTaken = (): boolean => entries.toReversed().some(entry => entry.listener())

export function addListener(listener: () => boolean): () => void {
  const entry = { listener }
  change([...entries, entry])
  return () => change(entries.filter(other => other !== entry))
}

function change(next: readonly Entry[]): void {
  entries = next
  onChange()
}

/** For the browser's history, which has a step for what is open. */
export function followWhatIsOpen(follow: () => void): () => void {
  onChange = follow
  follow()
  return () => {
    onChange = () => {}
  }
}
