import { isWithin } from '@/core/day'
import { logReason } from '@/core/net/net-error'
import { keepAnswer, readAnswer } from '../cache'

/** Requests in progress, shared by simultaneous callers. */
const underWay = new Map<string, Promise<string>>()

/**
 * Stale-while-revalidate: returns a cached response at once, and refreshes it in the background if
 * it is older than `liveMs`.
 */
export async function answerFor(
  key: string,
  liveMs: number,
  ask: () => Promise<string>,
): Promise<string> {
  const kept = await readAnswer(key)
  if (kept && isWithin(liveMs, kept.at, Date.now())) return kept.text
  const answer = underWay.get(key) ?? request(key, ask)
  return kept ? kept.text : answer
}

function request(key: string, ask: () => Promise<string>): Promise<string> {
  const answer = ask()
  underWay.set(key, answer)
  answer
    .then(text => keepAnswer(key, text))
    .catch(error => console.warn('[Tavolin] 书架没取到，或没存下：', logReason(error)))
    .finally(() => underWay.delete(key))
  return answer
}
