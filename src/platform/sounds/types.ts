// Sounds beside the audio player, which they leave alone.

/** A short built-in sound that can be heard at once, many times over. */
export type Sound = {
  /** False until it is loaded, and on the phone while it sounds. */
  isReady(): boolean
  /** Starts it from its beginning. Answers false when that failed; never throws. */
  play(): boolean
}

export type PlayingFile = {
  /** "done" at its end, "stopped" after `stop`; rejects when the file can't be played. */
  ended: Promise<'done' | 'stopped'>
  stop(): void
}

export type Sounds = {
  /** `asset` is what `require` gives for a sound file. */
  make(asset: number): Sound
  /** Plays a file of the files layer, such as a spoken word: all of it, or its first `mostMs`. */
  playFile(path: string, mostMs?: number): PlayingFile
}
