/** Combines clean-up functions into one, for instance of several listeners. */
export const together =
  (...stops: (() => void)[]) =>
  () => {
    for (const stop of stops) stop()
  }
