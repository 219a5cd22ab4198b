import type { ShowTarget } from '../subscribe/subscribe'

/** Parses a preview id, "apple:1001" or "feed:https://…"; null for a source's key. */
export function parsePreviewId(id: string): ShowTarget | null {
  if (id.startsWith('apple:')) return { appleId: id.slice('apple:'.length) }
  return id.startsWith('feed:') ? { feedUrl: id.slice('feed:'.length) } : null
}
