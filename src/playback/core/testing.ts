import { type PlaybackHooks, playbackHooks } from './playback-hooks'

/** Joins playback to what a test gives, and to nothing else. */
export const installPlaybackHooks = (given: Partial<PlaybackHooks> = {}): void =>
  playbackHooks.resolve({
    opening() {},
    started() {},
    ended() {},
    cueReported: () => false,
    hearsChosen: () => false,
    standsAtEnd: () => false,
    chosenHeard: () => false,
    chapterAfter: () => null,
    visitOver() {},
    sought() {},
    mustBeSilent: () => false,
    pausing() {},
    ...given,
  })
