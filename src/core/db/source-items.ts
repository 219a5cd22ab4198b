import { and, desc, eq, gte, isNotNull, like, lt, or } from 'drizzle-orm'
import type { SourceKey } from './keys'
import { items, sources } from './schema'

/**
 * The items of one source. Their keys begin with the source's key (those of the user's own files
 * with "local:"), so the primary key finds them without a look at any other source's.
 */
export function ofSource(sourceKey: SourceKey) {
  const prefix = sourceKey.startsWith('local:') ? 'local:' : sourceKey
  return and(
    gte(items.key, prefix),
    lt(items.key, `${prefix}\u{10FFFF}`),
    eq(items.sourceKey, sourceKey),
  )
}

/**
 * Whether an item, joined with its source where there is one, is still in the library. The user's
 * own files are, though they belong to no stored source.
 */
export const isInLibrary = or(isNotNull(sources.key), like(items.sourceKey, 'local:%'))

/** Items without a date come last, in the order of their feed. */
export const NEWEST_FIRST = [desc(items.publishedAt), desc(items.listedAt), desc(items.key)]
