import { kvGet, kvSet } from '@/core/db/accessors/kv'
import type { Db } from '@/core/db/database'
import type { SourceKey } from '@/core/db/keys'
import { boundedFolder } from '@/core/files/bounded-folder'
import { uniqueName } from '@/core/files/study-cache'
import { logReason } from '@/core/net/net-error'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'
import type { FeedFetchResult } from './fetch-feed'
import { PARSE_LATEST } from './trim'

// The whole texts of long feeds are kept, to page older items in from them. They lie in the cache
// folder, where any of them may be gone at any time.

/** Two users can follow one show, each at a private address: a text is for its own address only. */
type FeedSource = { key: SourceKey; url: string }

/** Each show that was only looked at leaves one too. */
const texts = boundedFolder('cache/feeds', 100)
const fileOf = (key: SourceKey) => `${placePath('cache/feeds')}/${uniqueName(key)}.xml`
const totalKey = (key: SourceKey) => `feedTotal:${key}`

/** Keeps how long the fetched feed is and, when only a part of it was parsed, all of its text. */
export async function rememberFeed(
  db: Db,
  source: FeedSource,
  { total, raw }: Pick<FeedFetchResult, 'total' | 'raw'>,
): Promise<void> {
  saveFeedTotal(db, source.key, total)
  if (total > PARSE_LATEST) await saveFeedText(source, raw)
}

function saveFeedTotal(db: Db, key: SourceKey, total: number): void {
  try {
    kvSet(db, totalKey(key), total)
  } catch (error) {
    console.warn('[Tavolin] 总集数没记上：', logReason(error))
  }
}

/** How many items the source's feed held last time, or null when that isn't known. */
export function feedTotal(db: Db, key: SourceKey): number | null {
  try {
    const total = kvGet(db, totalKey(key))
    return typeof total === 'number' ? total : null
  } catch {
    return null
  }
}

/** A failure is only logged: the text is then fetched again when it is needed. */
async function saveFeedText({ key, url }: FeedSource, text: string): Promise<void> {
  releaseFeedText(key)
  try {
    await texts.keep(fileOf(key), headOf(url) + text)
  } catch (error) {
    console.warn('[Tavolin] 节目单原文没存进缓存：', logReason(error))
  }
}

/** The first line of each file: the address at which its source was fetched. */
const headOf = (url: string) => `${url}\n`

/** Who pages through a long feed needs its text again for each page. */
let held: (FeedSource & { text: string }) | null = null

export async function readFeedText({ key, url }: FeedSource): Promise<string | null> {
  if (held?.key === key && held.url === url) return held.text
  try {
    const kept = await files.readText(fileOf(key))
    const head = headOf(url)
    if (!kept?.startsWith(head)) return null
    held = { key, url, text: kept.slice(head.length) }
    return held.text
  } catch {
    return null
  }
}

export function releaseFeedText(key: SourceKey): void {
  if (held?.key === key) held = null
}
