/**
 * A promise with its `resolve` exposed, for a module in a lazy chunk that may load after the code
 * that uses it.
 */
export type Deferred<T> = {
  /** Null until it is loaded. */
  now(): T | null
  promise: Promise<T>
  /** Called by the module when it has loaded. */
  resolve(part: T): void
}

export function deferred<T>(): Deferred<T> {
  let part: T | null = null
  let resolvePromise: (part: T) => void
  const promise = new Promise<T>(resolve => {
    resolvePromise = resolve
  })
  return {
    now: () => part,
    promise,
    resolve(loaded) {
      part = loaded
      resolvePromise(loaded)
    },
  }
}
