// Counts the texts that haven't been laid out yet, so that a page is measured only when all have.
let pending = 0
const listeners = new Set<() => void>()

function change(by: 1 | -1) {
  pending += by
  for (const listener of listeners) listener()
}

/** Registers a text. Call the returned function when it has been laid out or removed. */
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
