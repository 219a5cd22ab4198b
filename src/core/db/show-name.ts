import { isBookItem } from './keys'
import type { DbItem, DbSource } from './schema'

/** The title of the item's show, or of its book. */
export const showNameOf = (
  { key, summary }: Pick<DbItem, 'key' | 'summary'>,
  show: Pick<DbSource, 'title'> | null,
): string => show?.title ?? (isBookItem(key) ? summary : '')
