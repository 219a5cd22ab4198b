import { eq } from 'drizzle-orm'
import type { Db } from '../database'
import { apartGuid, itemKeyOf, type SourceKey, withoutTrackers } from '../keys'
import { isAmong } from '../many-rows'
import type { FeedItem } from '../parsed-feed'
import { items } from '../schema'

// A feed can begin to give several items one id, and leave off again. So an item may be stored
// under the id alone or with its address, whichever it would get today, and stays under that key.

export function withStoredIds(db: Db, sourceKey: SourceKey, feedItems: FeedItem[]): FeedItem[] {
  const keyOf = (guid: string) => itemKeyOf(sourceKey, { guid })
  const keys = feedItems.flatMap(apartIds).map(keyOf)
  const rows = db.select({ key: items.key }).from(items).where(isAmong(items.key, keys)).all()
  const stored = new Set(rows.map(({ key }) => key))
  const sharedIds = new Set(feedItems.flatMap(({ sharedGuid }) => sharedGuid ?? []))
  const storedAlone = new Map<string, string>()
  for (const guid of sharedIds) {
    const { link, audioUrl } = items
    const row = db
      .select({ link, audioUrl })
      .from(items)
      .where(eq(items.key, keyOf(guid)))
      .get()
    for (const id of row ? apartIds({ guid, ...row }) : []) storedAlone.set(id, guid)
  }
  return feedItems.map(item => {
    const ids = apartIds(item)
    const apart = ids.find(id => stored.has(keyOf(id)))
    const alone = ids.map(id => storedAlone.get(id)).find(Boolean)
    return { ...item, guid: apart ?? alone ?? item.guid }
  })
}

type Addressed = {
  guid?: string
  sharedGuid?: string
  link?: string | null
  audioUrl?: string | null
}

/** The ids that the item would have if others shared its own. */
function apartIds({ guid, sharedGuid = guid, link, audioUrl }: Addressed): string[] {
  if (!sharedGuid) return []
  return [link, audioUrl && withoutTrackers(audioUrl)].flatMap(address =>
    address ? apartGuid(sharedGuid, address) : [],
  )
}
