import type { ParsedFeed } from '@/core/db/parsed-feed'
import type { ResolvedFeed } from './resolve-link'

// Feeds that were just looked at, so that subscribing to one doesn't fetch it again.

export const PREVIEW_TTL_MS = 600_000

/** How much text may be kept, at two bytes a character. The newest feed stays, however long. */
export const PREVIEW_BYTES = 20_000_000

const previews = new Map<string, { at: number; hit: ResolvedFeed }>()
let expiry: ReturnType<typeof setTimeout> | undefined

/** Keeps a feed under its address and the other keys. */
export function rememberPreview(hit: ResolvedFeed, now = Date.now(), ...extraKeys: string[]): void {
  for (const key of [hit.url, ...extraKeys]) {
    // Taken out first, it comes last: the map is in the order of time.
    previews.delete(key)
    previews.set(key, { at: now, hit })
  }
  makeRoom(now)
  clearTimeout(expiry)
  expiry = setTimeout(clearPreviews, PREVIEW_TTL_MS)
}

function makeRoom(now: number): void {
  const kept = new Set<ResolvedFeed>()
  let bytes = 0
  for (const [key, { at, hit }] of [...previews].reverse()) {
    if (!kept.has(hit)) bytes += 2 * hit.raw.length
    const fits = bytes <= PREVIEW_BYTES || kept.size === 0 || kept.has(hit)
    if (fits && now - at < PREVIEW_TTL_MS) kept.add(hit)
    else previews.delete(key)
  }
}

export function recalled(key: string, now: number): ResolvedFeed | null {
  const entry = previews.get(key)
  return entry && now - entry.at < PREVIEW_TTL_MS ? entry.hit : null
}

/** The feed of a show that was looked at by its id in the podcast directory. */
export const peekPreview = (appleId: string, now = Date.now()): ParsedFeed | null =>
  recalled(`apple:${appleId}`, now)?.feed ?? null

export const clearPreviews = (): void => previews.clear()
