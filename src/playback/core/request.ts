import { NetError } from '@/core/net/net-error'

/** Ends a request quietly: a newer one has begun. */
export class Overtaken extends Error {
  override name = 'Overtaken'
}

/** Waits for one step of a request, and goes no further once that is overtaken. */
export async function step<T>(request: AbortSignal, work: Promise<T>): Promise<T> {
  const [result] = await Promise.allSettled([work])
  if (request.aborted) throw new Overtaken()
  if (result.status === 'rejected') throw result.reason
  return result.value
}

/** What follows can go on while the player is still on its way to a place. */
const SEEK_MS = 1000

/** Waits for a seek, but not until a place far ahead in a slow stream has come. */
export async function reached(seek: Promise<void>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const longEnough = new Promise<void>(resolve => {
    timer = setTimeout(resolve, SEEK_MS)
  })
  try {
    await Promise.race([seek, longEnough])
  } finally {
    clearTimeout(timer)
  }
}

const WAIT_MS = 20_000

/** For work that may never end: a server needn't answer. */
export async function inTime<T>(work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLong = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new NetError('timeout')), WAIT_MS)
  })
  try {
    return await Promise.race([work, tooLong])
  } finally {
    clearTimeout(timer)
  }
}
