import { type PlaybackHooks, playbackHooks } from './playback-hooks'

/** Installs the hooks that a test passes; all others do nothing. */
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
