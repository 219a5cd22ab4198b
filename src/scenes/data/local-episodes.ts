import { ITEM } from '@/core/state/demo-ids'

/** A video in the local folder, with the kind of its subtitles. */
export type LocalEpisode = { itemKey: string; subs: 'bilingual' | 'jaOnly' | 'none' }

export const LOCAL_EPISODES: LocalEpisode[] = [
  { itemKey: ITEM.shitamachi1, subs: 'bilingual' },
  { itemKey: ITEM.shitamachi2, subs: 'bilingual' },
  { itemKey: ITEM.shitamachi3, subs: 'bilingual' },
  { itemKey: ITEM.shitamachi4, subs: 'none' },
  { itemKey: ITEM.shitamachi5, subs: 'jaOnly' },
]
