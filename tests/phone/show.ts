import type { ItemKey } from '@/core/db/keys'
import { type Episode, episodeItem, showFeed } from '../world/feed'

// The podcast that tests put on the phone's internet.

export const SHOW = 'https://show.example'
export const FEED = `${SHOW}/feed`
export const keyOf = (id: string) => `rss:${FEED}#${id}` as ItemKey

export const episode = (id: string, more: Partial<Episode> = {}) =>
  episodeItem({ id, sound: `${SHOW}/${id}.mp3`, ...more })

export const feedOf = (...items: string[]) => Buffer.from(showFeed({ title: 'Show' }, items))
