import { NetError } from '@/core/net/net-error'

/** Ends a request quietly: a newer one has begun. */
export class Overtaken extends Error {
  override name = 'Overtaken'
}

const WAIT_MS = 20_000

/** Waits for one step of a request, but not for ever, and goes no further once it is overtaken. */
export async function step<T>(request: AbortSignal, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLong = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new NetError('timeout')), WAIT_MS)
  })
  const [result] = await Promise.allSettled([Promise.race([work, tooLong])])
  clearTimeout(timer)
  if (request.aborted) throw new Overtaken()
  if (result.status === 'rejected') throw result.reason
  return result.value
}
