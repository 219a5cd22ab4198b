// Counts the texts that are on their way to the screen, so that a page can be measured once all
// of them have been laid out.
let pending = 0
const listeners = new Set<() => void>()

function change(by: 1 | -1) {
  pending += by
  for (const listener of listeners) listener()
}

/** Call what it returns once the text has been laid out or has gone. */
export function trackLayout(): () => void {
  let isPending = true
  change(1)
  return () => {
    if (!isPending) return
    isPending = false
    change(-1)
  }
}

/** Resolves once no text is waiting for its layout. */
export function textSettled(): Promise<void> {
  return new Promise(resolve => {
    const settle = () => {
      if (pending > 0) return
      listeners.delete(settle)
      resolve()
    }
    listeners.add(settle)
    settle()
  })
}
