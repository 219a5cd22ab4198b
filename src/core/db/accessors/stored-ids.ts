import { and, eq } from 'drizzle-orm'
import type { Db } from '../database'
import { extendedGuid, type ItemKey, itemKeyOf, type SourceKey, withoutTrackers } from '../keys'
import { isAmong } from '../many-rows'
import type { FeedItem } from '../parsed-feed'
import { items } from '../schema'
import { ofSource } from '../source-items'

// Keeps the stored ids of items whose feed has changed them. The user's progress and saved lines
// refer to an item by its key, which contains the id.

export const withStoredIds = (db: Db, sourceKey: SourceKey, feedItems: FeedItem[]): FeedItem[] =>
  withFormerIds(db, sourceKey, withSharedIds(db, sourceKey, feedItems))

/**
 * Handles feeds that start or stop using one id for several items. An item may be stored under the
 * plain id or under one extended by its URL, whichever it would get today.
 */
function withSharedIds(db: Db, sourceKey: SourceKey, feedItems: FeedItem[]): FeedItem[] {
  const keyOf = (guid: string) => itemKeyOf(sourceKey, { guid })
  const keys = feedItems.flatMap(extendedIds).map(keyOf)
  const stored = storedAmong(db, keys)
  const sharedIds = new Set(feedItems.flatMap(({ sharedGuid }) => sharedGuid ?? []))
  const plainByExtended = new Map<string, string>()
  for (const guid of sharedIds) {
    const { link, audioUrl } = items
    const row = db
      .select({ link, audioUrl })
      .from(items)
      .where(eq(items.key, keyOf(guid)))
      .get()
    for (const id of row ? extendedIds({ guid, ...row }) : []) plainByExtended.set(id, guid)
  }
  return feedItems.map(item => {
    const ids = extendedIds(item)
    const extended = ids.find(id => stored.has(keyOf(id)))
    const plain = ids.map(id => plainByExtended.get(id)).find(Boolean)
    return { ...item, guid: extended ?? plain ?? item.guid }
  })
}

/**
 * Handles feeds that change all ids, as when they move to another host or to https. A new item with
 * the same title and date as a stored one that the feed no longer lists is that item.
 */
function withFormerIds(db: Db, sourceKey: SourceKey, feedItems: FeedItem[]): FeedItem[] {
  const isNew = !db.select({ key: items.key }).from(items).where(ofSource(sourceKey)).limit(1).get()
  if (isNew) return feedItems
  const keys = feedItems.map(item => itemKeyOf(sourceKey, item))
  const stored = storedAmong(db, keys)
  const times = feedItems.flatMap(({ publishedAt }, i) =>
    publishedAt === undefined || stored.has(keys[i]!) ? [] : publishedAt,
  )
  if (times.length === 0) return feedItems
  const { key, title, publishedAt } = items
  const rows = db
    .select({ key, title, publishedAt })
    .from(items)
    .where(and(ofSource(sourceKey), isAmong(publishedAt, times)))
    .all()
  const former = new Map<string, ItemKey>()
  for (const row of rows) if (!stored.has(row.key)) former.set(nameOf(row), row.key)
  return feedItems.map((item, i) => {
    const name = nameOf(item)
    const key = stored.has(keys[i]!) ? undefined : former.get(name)
    if (key === undefined) return item
    former.delete(name)
    return { ...item, guid: key.slice(sourceKey.length + 1) }
  })
}

const nameOf = ({ title, publishedAt }: { title: string; publishedAt?: number | null }) =>
  `${publishedAt} ${title}`

export function storedAmong(db: Db, keys: readonly ItemKey[]): Set<ItemKey> {
  const rows = db.select({ key: items.key }).from(items).where(isAmong(items.key, keys)).all()
  return new Set(rows.map(({ key }) => key))
}

type Addressed = {
  guid?: string
  sharedGuid?: string
  link?: string | null
  audioUrl?: string | null
}

/** The ids that the item would have if other items shared its id. */
function extendedIds({ guid, sharedGuid = guid, link, audioUrl }: Addressed): string[] {
  if (!sharedGuid) return []
  return [link, audioUrl && withoutTrackers(audioUrl)].flatMap(address =>
    address ? extendedGuid(sharedGuid, address) : [],
  )
}
