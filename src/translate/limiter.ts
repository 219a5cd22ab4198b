/** Lets `max` tasks run at once. The others wait in the order in which they came. */
export function createLimiter(max: number) {
  let running = 0
  const waiting: (() => void)[] = []
  return async <T>(task: () => Promise<T>): Promise<T> => {
    // Whoever ends hands its place on, so that nobody can slip in between.
    if (running < max) running++
    else await new Promise<void>(start => waiting.push(start))
    try {
      return await task()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}
