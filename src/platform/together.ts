/** Stops all of these at once, such as several listeners. */
export const together =
  (...stops: (() => void)[]) =>
  () => {
    for (const stop of stops) stop()
  }
