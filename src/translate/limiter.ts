/** Semaphore: runs up to `max` tasks at once. The others wait in order. */
export function createLimiter(max: number) {
  let running = 0
  const waiting: (() => void)[] = []
  return async <T>(task: () => Promise<T>): Promise<T> => {
    // A finished task hands its slot to the next one directly, so that no newcomer can take it.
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
