import type { ItemKey } from '@/core/db/keys'
import { sha256Hex } from '@/core/files/sha256'
import { accessToken } from '@/core/gate/access-token'
import { isRecord } from '@/core/is-record'
import { postJson } from '@/core/net/api'
import { containsSecretUrl } from '@/core/net/has-secret'
import { http } from '@/platform/http'
import { LOOKUP_PATH, STORE_MAX, STORE_PATH } from './shared-paths'
import type { MtPair } from './translator'

// Shares translations between users, through the app's server: many people hear the same episodes.

export type SharedLine = readonly [text: string, translation: string]

/** Whether an episode is public. The address of a private feed must not leave the device. */
export const isShareable = (key: ItemKey): boolean =>
  /^(podcast|rss):[^#\s]+#\S/.test(key) && !containsSecretUrl(key)

const bodyOf = (token: string, key: ItemKey, { sourceLang, lang }: MtPair) => ({
  token,
  key,
  src: sourceLang,
  to: lang,
})

/** Returns other users' translations. The keys are the original lines. */
export async function lookUpShared(
  key: ItemKey,
  pair: MtPair,
  texts: readonly string[],
): Promise<Map<string, string>> {
  const found = new Map<string, string>()
  const token = await accessToken()
  if (!token) return found
  const reply = await postJson(http.fetch, LOOKUP_PATH, bodyOf(token, key, pair))
  const lines = reply?.status === 200 && isRecord(reply.body) ? reply.body.lines : null
  if (!isRecord(lines)) return found
  for (const text of texts) {
    const translation = lines[sha256Hex(text)]
    if (typeof translation === 'string' && translation.trim() !== '') found.set(text, translation)
  }
  return found
}

/** Uploads translations for other users, up to the server's limit. */
export async function uploadShared(
  key: ItemKey,
  pair: MtPair,
  lines: readonly SharedLine[],
): Promise<void> {
  const token = lines.length > 0 ? await accessToken() : null
  if (!token) return
  for (let start = 0; start < lines.length; start += STORE_MAX) {
    const items = lines.slice(start, start + STORE_MAX)
    const reply = await postJson(http.fetch, STORE_PATH, { ...bodyOf(token, key, pair), items })
    if (reply?.status !== 200) return
  }
}
