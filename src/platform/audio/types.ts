// The app's audio player: one file at a time, with the table of the lines spoken in it.
// Times are ms. A cue table has strictly rising begins and no end before its begin; callers
// check that before they hand it over.

export type CueTime = { begin: number; end: number }

/**
 * What plays is silent while the sound of its place is being fetched: from the stream, which may
 * never go on, or into a copy, whose fetch ends by itself when nothing comes.
 */
export type Waiting = 'stream' | 'copy'

/** "output" where the device has neither speaker nor headphones. */
export type Failed = boolean | 'output'

export type NativeStatus = {
  /** During a seek the place that it leads to. */
  positionMs: number
  durationMs?: number
  /** True also while a stream waits for data. */
  playing: boolean
  waiting?: Waiting
  /** Stands at the end, having played to it. */
  ended: boolean
  /** The stream or file broke off; `play` loads it again. */
  failed?: Failed
}

export type CardRecord = {
  title: string
  artist: string
  /** One text per cue of the table; empty when the card shows only the title. */
  cueTitles: string[]
  artworkUrl: string
  show: string
}

export type AudioEvents = {
  onTime: NativeStatus
  onCueChange: { index: number }
  /**
   * From the system's card or the headphones. On "seek" the player already goes to the place;
   * "play" and "pause" come only where the system leaves them to the app.
   */
  onRemoteCommand: { command: string; positionMs?: number }
  onSeekDone: { requestedAt: number; doneAt: number; position: number }
  onCalibrationBeep: { prepared: boolean; played: boolean; playMs: number }
}

/** The beginning of a file that is still being fetched. */
export type CopyPart = {
  uri: string
  /** Of its sound. */
  lengthMs: number
  /** How long the rest will take to come. */
  restMs: number
}

/**
 * Fetches a stream as a file, if players can only guess where a place in it lies; null for any
 * other stream. Rejects when the file can't be had now. `needed` resolves once such a place is
 * asked for. `grown` tells what there is, from the moment on at which the fetch begins.
 */
export type FetchCopy = (
  signal: AbortSignal,
  needed: Promise<void>,
  grown: (part: CopyPart) => void,
) => Promise<string | null>

export type TavolinAudio = {
  /**
   * `uri` is a file URI of the files layer or an https address. With `playsAtOnce` the sound begins
   * as soon as there is some, unless `pause` is called before that. A copy that `fetchCopy` brings
   * takes over, and until then seeks wait for it to reach their place.
   */
  load(
    uri: string,
    cues: readonly CueTime[],
    playsAtOnce?: boolean,
    fetchCopy?: FetchCopy,
  ): Promise<void>
  /** Lets go of what is loaded: a stream is not fetched any further. */
  unload(): void
  play(): void
  pause(): void
  /** Resolves once the player stands at the place. */
  seek(ms: number): Promise<void>
  seekToCue(index: number): void
  replayCue(): void
  getStatus(): Promise<NativeStatus>
  setNowPlaying(card: CardRecord): void
  clearNowPlaying(): void
  addListener<E extends keyof AudioEvents>(
    event: E,
    listener: (payload: AudioEvents[E]) => void,
  ): { remove(): void }

  setRate(factor: number): void
  setCues(cues: readonly CueTime[]): void
  /** Goes on from another file at the same position, in the same state. */
  switchTo(uri: string, cues: readonly CueTime[]): Promise<void>
  prepareIsland(card: CardRecord): void
  /** One Chinese line per cue, empty for none. */
  setCueSubs(texts: readonly string[]): void
  playCalibrationBeep(): void
}
