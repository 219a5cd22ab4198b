export type Recorded = {
  /** A file of the files layer, in its cache. */
  path: string
  durationMs: number
}

/** Records the user's voice, one recording at a time. */
export type Recorder = {
  /** Whether the microphone may be used. Asks the user, as long as the system lets it. */
  permission(): Promise<boolean>
  /**
   * Resolves once it records; a recording that still runs is thrown away. `onMeter` then tells
   * every `everyMs` how loud it is, in dB below the loudest, and how long it has recorded. `onLost`
   * tells that the microphone is gone, as when it is unplugged: `stop` gives what there is by then.
   */
  start(
    everyMs: number,
    onMeter: (db: number, ms: number) => void,
    onLost: () => void,
  ): Promise<void>
  /** Null when nothing was being recorded. */
  stop(): Promise<Recorded | null>
}
