import { and, desc, eq, gte, isNotNull, like, lt, or } from 'drizzle-orm'
import type { Db } from './database'
import type { SourceKey } from './keys'
import { items, sources } from './schema'

/**
 * SQL condition: the item belongs to the source. Item keys begin with the source's key (for the
 * user's own files with "local:"), so the primary key finds them without scanning other sources.
 */
export function ofSource(sourceKey: SourceKey) {
  const prefix = sourceKey.startsWith('local:') ? 'local:' : sourceKey
  return and(
    gte(items.key, prefix),
    lt(items.key, `${prefix}\u{10FFFF}`),
    eq(items.sourceKey, sourceKey),
  )
}

/** Whether any item of the source is stored. */
export const hasItems = (db: Db, sourceKey: SourceKey): boolean =>
  db.select({ key: items.key }).from(items).where(ofSource(sourceKey)).limit(1).get() !== undefined

/**
 * SQL condition on items left-joined with their sources: the item is still in the library. That
 * includes the user's own files, which have no stored source.
 */
export const isInLibrary = or(isNotNull(sources.key), like(items.sourceKey, 'local:%'))

/** Items without a date come last, in their feed's order. */
export const NEWEST_FIRST = [desc(items.publishedAt), desc(items.listedAt), desc(items.key)]
