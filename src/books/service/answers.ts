import { isWithin } from '@/core/day'
import { logReason } from '@/core/net/net-error'
import { keepAnswer, readAnswer } from '../cache'

/** Requests in progress, shared by simultaneous callers. */
const pending = new Map<string, Promise<string>>()

/**
 * Stale-while-revalidate: returns a cached response at once, and refreshes it in the background if
 * it is older than `maxAgeMs`.
 */
export async function answerFor(
  key: string,
  maxAgeMs: number,
  ask: () => Promise<string>,
): Promise<string> {
  const cached = await readAnswer(key)
  if (cached && isWithin(maxAgeMs, cached.at, Date.now())) return cached.text
  const answer = pending.get(key) ?? request(key, ask)
  return cached ? cached.text : answer
}

function request(key: string, ask: () => Promise<string>): Promise<string> {
  const answer = ask()
  pending.set(key, answer)
  answer
    .then(text => keepAnswer(key, text))
    .catch(error => console.warn('[Tavolin] 书架没取到，或没存下：', logReason(error)))
    .finally(() => pending.delete(key))
  return answer
}
