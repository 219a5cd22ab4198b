/** Adds a timeout to a promise: rejects with `timeoutError` after `ms`. */
export async function withTimeout<T>(
  work: Promise<T>,
  ms: number,
  timeoutError: Error,
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLong = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(timeoutError), ms)
  })
  try {
    return await Promise.race([work, tooLong])
  } finally {
    clearTimeout(timer)
  }
}
