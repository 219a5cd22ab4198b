/**
 * A promise with its `resolve` exposed, for a module in a lazy chunk that may load after the code
 * that uses it.
 */
export type LaterPart<T> = {
  /** Null until it is loaded. */
  now(): T | null
  come: Promise<T>
  /** Called by the module when it has loaded. */
  bring(part: T): void
}

export function laterPart<T>(): LaterPart<T> {
  let part: T | null = null
  let tell: (part: T) => void
  const come = new Promise<T>(resolve => {
    tell = resolve
  })
  return {
    now: () => part,
    come,
    bring(loaded) {
      part = loaded
      tell(loaded)
    },
  }
}
