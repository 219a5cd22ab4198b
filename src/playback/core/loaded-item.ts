import type { DbItem } from '@/core/db/schema'
import type { CueTime } from '@/platform/audio/types'
import type { Media } from './media'

/** The item that the player holds. */
export type LoadedItem = {
  item: DbItem
  media: Media
  table: readonly CueTime[]
  /** The line that the player reported last, or -1. */
  cue: number
  /** The place saved last, on the timeline of the audio that plays. */
  savedMs: number
  /** The same on the standard timeline, as stored. Another one comes from another device. */
  storedMs: number | null
  /** When the user last went on from their place; 0 where they began at a certain line. */
  begunAt: number
  /** When the player last got on, or had no need to. */
  movedAt: number
  /** No more may come of what it plays: it stood still for long, or broke off twice at one place. */
  isStuck: boolean
  /** Where it last broke off. */
  brokenAtMs: number | null
  /** When the player last reported, the item was only looked at. */
  isLookedAt: boolean
  /** The saved place that playback went on from. */
  resumed: ResumedPlace | null
  /** The place of the cue that was to be begun with, while there are no cues. */
  awaited: { at: number; until: number } | null
  /** There while the sound comes from the network; ends what goes on beside it. */
  stream: AbortController | null
  /** Follows a copy of what streams, which had to wait for a transcript that can be fitted to it. */
  follow: (() => void) | null
  /** It streams although there is a download, which can't be opened. */
  isCopyDamaged: boolean
}

/** A place as it was saved, and where that is in the audio that plays. */
export type ResumedPlace = { standardMs: number; localMs: number; until: number }

/** For so long after a start, cues that come with other times move the place along. */
export const RESUME_MS = 20_000
