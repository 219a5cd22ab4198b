import { sleep } from '@/platform/sleep'

/** Ends a request quietly: a newer one has begun. */
export class Superseded extends Error {
  override name = 'Overtaken'
}

/** Waits for one step of a request, and goes no further once that is overtaken. */
export async function unlessSuperseded<T>(request: AbortSignal, work: Promise<T>): Promise<T> {
  const [result] = await Promise.allSettled([work])
  if (request.aborted) throw new Superseded()
  if (result.status === 'rejected') throw result.reason
  return result.value
}

/** What follows can go on while the player is still on its way to a place. */
const SEEK_MS = 1000

/** Waits for a seek, but not until a place far ahead in a slow stream has come. */
export const reached = (seek: Promise<void>): Promise<void> => Promise.race([seek, sleep(SEEK_MS)])
