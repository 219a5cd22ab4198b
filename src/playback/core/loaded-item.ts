import { getProgress } from '@/core/db/accessors/progress'
import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { localAudioUri } from '@/downloads/offline-audio'
import type { CueTime } from '@/platform/audio/types'
import { cueTimes } from './cue-table'
import type { Media } from './media'
import type { Opening, Ready } from './opening'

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
  /** Null once the sound comes from a file on the device. */
  stream: Stream | null
}

type Stream = {
  /** Ends what goes on beside the stream. */
  end: AbortController
  /** Follows a copy, which had to wait for a transcript that can be fitted to it. */
  follow: (() => void) | null
  /** There is a download, but it can't be opened. */
  isCopyDamaged: boolean
}

/** A place as it was saved, and where that is in the audio that plays. */
export type ResumedPlace = { standardMs: number; localMs: number; until: number }

/** For so long after a start, cues that come with other times move the place along. */
export const RESUME_MS = 20_000

/** Returns what the player holds once an item is ready; `at` is the cue that it was opened at. */
export function loadedItem(
  { item, media, cue, soughtMs }: Opening,
  { address, cues, start }: Ready,
  at: number | undefined,
): LoadedItem {
  const now = Date.now()
  const table = cueTimes(cues)
  const isUnknown = at !== undefined && table.length === 0
  return {
    item,
    media,
    table,
    cue,
    savedMs: start.ms,
    storedMs: getProgress(db, item.key)?.positionMs ?? null,
    begunAt: at === undefined && soughtMs === null ? now : 0,
    movedAt: now,
    isStuck: false,
    brokenAtMs: null,
    isLookedAt: false,
    resumed: start.resumed,
    awaited: isUnknown ? { at, until: now + RESUME_MS } : null,
    stream: address === null ? null : newStream(item),
  }
}

const newStream = ({ key }: DbItem): Stream => ({
  end: new AbortController(),
  follow: null,
  isCopyDamaged: localAudioUri(key) !== null,
})
