import { isWithin } from '@/core/day'
import { logReason } from '@/core/net/net-error'
import { keepAnswer, readAnswer } from '../cache'

/** What the libraries are being asked now. */
const underWay = new Map<string, Promise<string>>()

/**
 * An answer that isn't older than `liveMs`. An older one does while there is no newer, which is
 * then asked for.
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
