import type { ShowTarget } from '../subscribe/subscribe'

/** The show that an id stands for which is no source's key: "apple:1001", "feed:https://…". */
export function showOf(id: string): ShowTarget | null {
  if (id.startsWith('apple:')) return { appleId: id.slice('apple:'.length) }
  return id.startsWith('feed:') ? { feedUrl: id.slice('feed:'.length) } : null
}
