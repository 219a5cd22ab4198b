// What the player needs from the system: something that plays one file. The phone and the
// browser each have their own; everything that is the same on both stands in player.ts.

import type { Failed } from './types'

/** A file or a stream under the address at which a deck can load it. */
export type PlayableSource = {
  url: string
  /** The same sound where every time can be found exactly, if that takes a file of its own. */
  exact?(): Promise<ExactSound | null>
  release(): void
}

/** The length is missing where the player finds it by itself. */
export type ExactSound = { url: string; durationMs?: number }

export type FilePlayerStatus = {
  /** Where the sound is right now, not where it was last reported. */
  positionMs: number
  /** Missing while the player doesn't know it. */
  durationMs?: number
  /** True also while a stream waits for data. */
  playing: boolean
  waiting?: boolean
  ended: boolean
  /** The file broke off (a lost connection, mostly) and has to be loaded again. */
  failed: Failed
}

/** The texts of the system's now-playing card. */
export type CardLines = { title: string; artist: string; album: string; artworkUrl: string }

export type FilePlayer = {
  /**
   * Replaces the file. Resolves when it can play, standing at 0 and paused. With `playsAtOnce`, a
   * deck that can do so is playing by then.
   */
  load(source: PlayableSource, playsAtOnce?: boolean): Promise<void>
  /** Stops loading the file, which won't be played any more. */
  unload(): void
  play(): void
  pause(): void
  /** Resolves when the player stands there, with the place, which differs past the end. */
  seek(ms: number): Promise<number>
  /** The voice keeps its pitch. */
  setRate(factor: number): void
  setAudible(audible: boolean): void
  status(): FilePlayerStatus
  /** Takes the system's card over from whichever deck has it. */
  showCard(lines: CardLines): void
  hideCard(): void
}

/** On the system's card, or on the headphones. */
type CardKey = 'play' | 'pause' | { toMs: number } | { byMs: number }

export type FilePlayerEvents = {
  /** Something changed; also called several times a second while playing. */
  changed(): void
  /** The listener moved the position on the system's card, and the deck has followed. */
  soughtOnCard(positionMs: number): void
  /** A key was pressed that the deck leaves to the app. */
  pressedOnCard(key: CardKey): void
}
