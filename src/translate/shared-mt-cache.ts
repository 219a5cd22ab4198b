import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import type { ResultCache } from './translator'

/** Returns other users' translations of an episode. Offline, these are the ones from last time. */
export async function lookUpOrRecall(
  cache: Pick<ResultCache, 'get' | 'put'>,
  key: string,
  lookUp: () => Promise<ReadonlyMap<string, string>>,
): Promise<ReadonlyMap<string, string>> {
  const found = await lookUp()
  try {
    if (found.size === 0) return readLines(cache.get(key))
    cache.put(key, JSON.stringify(Object.fromEntries(found)))
  } catch (error) {
    console.warn('[Tavolin] 别人的译文没存下或没读出：', error)
  }
  return found
}

function readLines(stored: string | null): ReadonlyMap<string, string> {
  const lines = stored === null ? null : parseJson(stored)
  const entries = isRecord(lines) ? Object.entries(lines) : []
  return new Map(entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string'))
}
