import {
  and,
  count,
  desc,
  eq,
  inArray,
  lt,
  min,
  not,
  notInArray,
  or,
  type SQL,
  sql,
} from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { type Db, prepared } from '../database'
import { type ItemKey, itemKeyOf, type SourceKey } from '../keys'
import { isAmong, rowInserter } from '../many-rows'
import { saysMembersOnly } from '../members-only'
import type { FeedItem, ParsedFeed } from '../parsed-feed'
import {
  browsedSources,
  type DbItem,
  type DbSource,
  downloads,
  items,
  localKv,
  prepTasks,
  progress,
  savedLines,
  sourcePrefs,
  sources,
} from '../schema'
import { NEWEST_FIRST, ofSource } from '../source-items'
import { pickTranscript } from '../transcript-link'
import { showProgress } from './progress'
import { savedWordItemKeys } from './saved'
import { storedAmong, withStoredIds } from './stored-ids'
import { pruneLines } from './transcript-lines'

/** How many items of a source are kept, beside those with progress or saved lines. */
export const KEEP_LATEST = 2000

/** What the server wants to hear at the next fetch. */
export type FeedValidators = { etag?: string | null; lastModified?: string | null }

export type SaveFeedOptions = {
  now?: number
  keepLatest?: number
  /** Only the newest item arrives unread. */
  subscribing?: boolean
  /** All new items arrive read. */
  allRead?: boolean
  /** In their feed the items come after those that are stored. */
  areOlder?: boolean
}

/** Stores a feed and its newest items, and tells how many of these are new and were kept. */
export function saveFeed(
  db: Db,
  sourceKey: SourceKey,
  url: string,
  feed: ParsedFeed,
  validators: FeedValidators,
  options: SaveFeedOptions = {},
): { added: number } {
  const { now = Date.now(), keepLatest = KEEP_LATEST, subscribing, allRead, areOlder } = options
  const listedAt = areOlder ? belowAll(db, sourceKey, now) : now
  const rows = newestRows(db, sourceKey, feed, listedAt).slice(0, keepLatest)
  const source = {
    url,
    title: feed.title,
    author: feed.author ?? null,
    description: feed.description,
    imageUrl: feed.imageUrl ?? null,
    siteUrl: feed.siteUrl ?? null,
    language: feed.language ?? null,
    etag: validators.etag ?? null,
    lastModified: validators.lastModified ?? null,
    // Old items say nothing of how the last fetch went.
    ...(!areOlder && { fetchedAt: now, refreshedAt: now, lastError: null }),
  }
  return db.transaction(tx => {
    const known = storedAmong(
      tx,
      rows.map(({ key }) => key),
    )
    const isSubscribing = subscribing || cameWithoutItems(tx, sourceKey)
    const { kind } = feed
    tx.insert(sources)
      .values({ key: sourceKey, addedAt: now, kind, ...source })
      .onConflictDoUpdate({
        target: sources.key,
        // It shows by the items, and so not while a feed is empty.
        set: { ...source, ...(rows.length > 0 && { kind }) },
      })
      .run()
    const arrivesRead = (place: number) => allRead || (isSubscribing && place > 0)
    putItems(
      tx,
      rows.map((row, place) => (arrivesRead(place) ? { ...row, readAt: now } : row)),
    )
    const isNew = ({ key }: DbItem) => !known.has(key)
    // Progress made on another device can be here before its item.
    showProgress(
      tx,
      rows.filter(isNew).map(({ key }) => key),
    )
    for (const key of trimSource(tx, sourceKey, keepLatest)) known.add(key)
    return { added: rows.filter(isNew).length }
  })
}

/** A subscription made on another device is stored before its feed is fetched here. */
const cameWithoutItems = (db: Db, sourceKey: SourceKey) =>
  getSource(db, sourceKey) !== null &&
  !db.select({ key: items.key }).from(items).where(ofSource(sourceKey)).limit(1).get()

/** Where the next older item stands in the order of the feed. */
function belowAll(db: Db, sourceKey: SourceKey, now: number): number {
  const lowest = min(items.listedAt)
  const { listedAt } = db.select({ listedAt: lowest }).from(items).where(ofSource(sourceKey)).get()!
  return (listedAt ?? now) - 1
}

function newestRows(db: Db, sourceKey: SourceKey, feed: ParsedFeed, listedAt: number): DbItem[] {
  const rows = new Map<ItemKey, DbItem>()
  for (const [place, item] of withStoredIds(db, sourceKey, feed.items).entries()) {
    const row = itemRow(sourceKey, feed, item, listedAt - place)
    if (!rows.has(row.key)) rows.set(row.key, row)
  }
  const time = (row: DbItem) => row.publishedAt ?? Number.MIN_SAFE_INTEGER
  return [...rows.values()].sort((a, b) => time(b) - time(a))
}

function itemRow(sourceKey: SourceKey, feed: ParsedFeed, item: FeedItem, listedAt: number): DbItem {
  const transcript = pickTranscript(item.transcripts, feed.language)
  const kindWithoutAudio = feed.kind === 'youtube' ? 'video' : 'article'
  return {
    key: itemKeyOf(sourceKey, item),
    sourceKey,
    kind: item.audioUrl ? 'episode' : kindWithoutAudio,
    title: item.title,
    summary: item.summary,
    body: item.body ?? null,
    link: item.link ?? null,
    publishedAt: item.publishedAt ?? null,
    durationSec: item.durationSec ?? null,
    audioUrl: item.audioUrl ?? null,
    audioType: item.audioType ?? null,
    imageUrl: item.imageUrl ?? null,
    episode: item.episode ?? null,
    transcript: transcript && JSON.stringify(transcript),
    articleText: null,
    readAt: null,
    positionSec: 0,
    finishedAt: null,
    listedAt: item.publishedAt === undefined ? listedAt : null,
    membersOnly:
      item.membersOnly ?? (feed.kind === 'youtube' && saysMembersOnly(item.title) ? true : null),
  }
}

const incoming = ({ name }: SQLiteColumn): SQL => sql`excluded.${sql.identifier(name)}`
const incomingOrStored = (column: SQLiteColumn): SQL =>
  sql`coalesce(${incoming(column)}, ${column})`

/** Feeds drop dates, lengths and addresses at times. What they once said of these still holds. */
const putItems = rowInserter(items, 40, {
  target: items.key,
  set: {
    title: incoming(items.title),
    summary: incoming(items.summary),
    body: incoming(items.body),
    link: incoming(items.link),
    episode: incoming(items.episode),
    transcript: incoming(items.transcript),
    listedAt: incoming(items.listedAt),
    publishedAt: incomingOrStored(items.publishedAt),
    // Once played, the length is the one that the player found.
    durationSec: sql`case when ${items.positionSec} > 0
      then coalesce(${items.durationSec}, ${incoming(items.durationSec)})
      else ${incomingOrStored(items.durationSec)} end`,
    audioUrl: incomingOrStored(items.audioUrl),
    audioType: incomingOrStored(items.audioType),
    imageUrl: incomingOrStored(items.imageUrl),
    membersOnly: incomingOrStored(items.membersOnly),
  },
})

/** The row of `local_kv` with the user's own lists of items. */
export const PLAYLISTS_KEY = 'playlists'

const listedItems = sql`
  select listed.value
  from ${localKv}, json_each(${localKv.value}, '$.lists') list, json_each(list.value, '$.keys') listed
  where ${localKv.key} = ${PLAYLISTS_KEY}`

/**
 * What the user has begun, saved a line or a word of, or put into a list outlives its place in the
 * feed, and its source.
 */
const isUntouched = (db: Db) =>
  and(
    notInArray(items.key, db.select({ key: progress.itemKey }).from(progress)),
    notInArray(items.key, db.select({ key: savedLines.itemKey }).from(savedLines)),
    sql`${items.key} not in (${listedItems})`,
    not(isAmong(items.key, savedWordItemKeys(db))),
  )

/** Deletes the untouched items after the newest ones, but no downloaded ones. Gives their keys. */
function trimSource(db: Db, sourceKey: SourceKey, keepLatest: number): ItemKey[] {
  const older = db
    .select({ key: items.key })
    .from(items)
    .where(ofSource(sourceKey))
    .orderBy(...NEWEST_FIRST)
    .limit(Number.MAX_SAFE_INTEGER)
    .offset(keepLatest)
    .all()
    .map(({ key }) => key)
  // What the user has touched takes long to find.
  if (older.length === 0) return []
  const deleted = db
    .delete(items)
    .where(
      and(
        isAmong(items.key, older),
        isUntouched(db),
        notInArray(items.key, db.select({ key: downloads.itemKey }).from(downloads)),
      ),
    )
    .returning({ key: items.key })
    .all()
  if (deleted.length > 0) pruneLines(db, sourceKey)
  return deleted.map(({ key }) => key)
}

/** Stores the feed of a source that the user looks at without subscribing to it. */
export function saveBrowsed(
  db: Db,
  sourceKey: SourceKey,
  url: string,
  feed: ParsedFeed,
  validators: FeedValidators,
  now = Date.now(),
): void {
  if (isSubscribed(db, sourceKey)) return
  // Without its mark the source would be a subscription.
  db.transaction(tx => {
    saveFeed(tx, sourceKey, url, feed, validators, { now, allRead: true })
    tx.insert(browsedSources)
      .values({ key: sourceKey, at: now })
      .onConflictDoUpdate({ target: browsedSources.key, set: { at: now } })
      .run()
  })
}

/**
 * Forgets the shows that were only looked at, for the last time before `before`. One stays for as long
 * as it has anything that the user has touched or downloaded, or one of the `kept` items.
 */
export function dropBrowsed(db: Db, before: number, kept: readonly ItemKey[]): void {
  const isOfUse = or(
    not(isUntouched(db)!),
    inArray(items.key, db.select({ key: downloads.itemKey }).from(downloads)),
    inArray(items.key, db.select({ key: prepTasks.itemKey }).from(prepTasks)),
    isAmong(items.key, kept),
  )
  const isUsed = ({ key }: DbSource) =>
    db
      .select({ key: items.key })
      .from(items)
      .where(and(ofSource(key), isOfUse))
      .limit(1)
      .get() !== undefined
  const old = db
    .select()
    .from(sources)
    .where(and(not(notBrowsed(sources.key)), lt(sources.fetchedAt, before)))
    .all()
  for (const source of old) if (!isUsed(source)) removeSource(db, source.key)
}

export function removeSource(db: Db, key: SourceKey): void {
  db.transaction(tx => {
    tx.delete(items)
      .where(and(ofSource(key), isUntouched(tx)))
      .run()
    tx.delete(sources).where(eq(sources.key, key)).run()
    tx.delete(browsedSources).where(eq(browsedSources.key, key)).run()
    tx.delete(sourcePrefs).where(eq(sourcePrefs.sourceKey, key)).run()
    pruneLines(tx, key)
  })
}

export function markFetched(
  db: Db,
  key: SourceKey,
  lastError: string | null,
  at = Date.now(),
): void {
  const succeeded = lastError === null && { refreshedAt: at }
  db.update(sources)
    .set({ fetchedAt: at, lastError, ...succeeded })
    .where(eq(sources.key, key))
    .run()
}

export function moveSource(db: Db, key: SourceKey, url: string): void {
  db.update(sources).set({ url }).where(eq(sources.key, key)).run()
}

const sourceByKey = prepared(db =>
  db
    .select()
    .from(sources)
    .where(eq(sources.key, sql.placeholder('key')))
    .prepare(),
)

export const getSource = (db: Db, key: SourceKey): DbSource | null =>
  sourceByKey(db).get({ key }) ?? null

/** The condition that a source isn't merely browsed. */
export const notBrowsed = (sourceKey: SQLiteColumn): SQL =>
  sql`${sourceKey} not in (select ${browsedSources.key} from ${browsedSources})`

export const listSources = (db: Db): DbSource[] =>
  db.select().from(sources).orderBy(desc(sources.addedAt)).all()

export const listSubscribed = (db: Db): DbSource[] =>
  db.select().from(sources).where(notBrowsed(sources.key)).orderBy(desc(sources.addedAt)).all()

export const sourceCount = (db: Db): number =>
  db.select({ n: count() }).from(sources).where(notBrowsed(sources.key)).get()!.n

export const browsedKeys = (db: Db): Set<SourceKey> =>
  new Set(
    db
      .select()
      .from(browsedSources)
      .all()
      .map(({ key }) => key),
  )

export const isBrowsed = (db: Db, key: SourceKey): boolean =>
  db.select().from(browsedSources).where(eq(browsedSources.key, key)).get() !== undefined

export const isSubscribed = (db: Db, key: SourceKey): boolean =>
  getSource(db, key) !== null && !isBrowsed(db, key)

export function unmarkBrowsed(db: Db, key: SourceKey): void {
  db.delete(browsedSources).where(eq(browsedSources.key, key)).run()
}
