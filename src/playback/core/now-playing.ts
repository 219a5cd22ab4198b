import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'
import { ITEM } from '@/core/state/demo-ids'

/** What screens show as current. Writing it moves no player. */
export type NowPlaying = {
  itemKey: ItemKey | null
  /** The current line's place in the item's list; 0 when none is known. */
  cue: number
  playing: boolean
}

export type NowPlayingState = NowPlaying & { set(patch: Partial<NowPlaying>): void }

export const NOTHING_PLAYING: NowPlaying = { itemKey: null, cue: 0, playing: false }

/** At first what the designed screens show; live mode empties it. */
export const useNowPlaying = createStore<NowPlayingState>('nowPlaying', set => ({
  itemKey: ITEM.ep128,
  cue: 86,
  playing: true,
  set: patch => set(patch),
}))

/**
 * The line that an item plays, which is some seconds ahead of its saved place; null while it
 * doesn't play, and at its beginning.
 */
export const playingLine = (now: NowPlaying, itemKey: ItemKey): number | null =>
  now.itemKey === itemKey && now.playing && now.cue > 0 ? now.cue : null
