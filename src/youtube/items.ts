import type { ItemKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import { youtubeTarget } from './addresses'

/** Returns an item's YouTube video id, or null if it isn't a YouTube video. */
export function videoIdOf({ kind, link }: Pick<DbItem, 'kind' | 'link'>): string | null {
  const target = kind === 'video' && link ? youtubeTarget(link) : null
  return target && 'videoId' in target ? target.videoId : null
}

/** Returns the video id from the key alone, for items that aren't on the device. */
export const videoIdOfKey = (itemKey: ItemKey): string | null =>
  /#yt:video:([\w-]{11})$/.exec(itemKey)?.[1] ?? null
