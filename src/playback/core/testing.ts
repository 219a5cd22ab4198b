import { type PlaybackHooks, playbackHooks } from './playback-hooks'

/** Installs the hooks that a test passes; all others do nothing. */
export const installPlaybackHooks = (given: Partial<PlaybackHooks> = {}): void =>
  playbackHooks.resolve({
    opening() {},
    started() {},
    ended() {},
    cueReported: () => false,
    playsOnlyChosen: () => false,
    isPausedAtLineEnd: () => false,
    chosenEnded: () => false,
    chapterAfter: () => null,
    visitEnded() {},
    seeking() {},
    mustBeSilent: () => false,
    pausing() {},
    ...given,
  })
