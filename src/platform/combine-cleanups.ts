/** Combines clean-up functions into one, for instance of several listeners. */
export const combineCleanups =
  (...stops: (() => void)[]) =>
  () => {
    for (const stop of stops) stop()
  }
