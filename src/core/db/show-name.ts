import { isBookItem } from './keys'
import type { DbItem, DbSource } from './schema'

/** The show that an item belongs to, or the book, which nobody subscribes to. */
export const showNameOf = (
  { key, summary }: Pick<DbItem, 'key' | 'summary'>,
  show: Pick<DbSource, 'title'> | null,
): string => show?.title ?? (isBookItem(key) ? summary : '')
