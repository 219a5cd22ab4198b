import type { ItemKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import { youtubeTarget } from './addresses'

/** The id of the video that an item is, or null when it is none of the site's. */
export function videoIdOf({ kind, link }: Pick<DbItem, 'kind' | 'link'>): string | null {
  const target = kind === 'video' && link ? youtubeTarget(link) : null
  return target && 'videoId' in target ? target.videoId : null
}

/** The same by the key alone, for an item that isn't on the device. */
export const videoIdOfKey = (itemKey: ItemKey): string | null =>
  /#yt:video:([\w-]{11})$/.exec(itemKey)?.[1] ?? null
