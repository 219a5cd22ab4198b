/** Something that a part of the app offers which may be loaded after the one that uses it. */
export type LaterPart<T> = {
  /** Null until it has come. */
  now(): T | null
  come: Promise<T>
  /** Called by the part itself. */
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
