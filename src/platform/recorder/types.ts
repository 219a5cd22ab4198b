export type Recorded = {
  /** Path of a file in the cache folder. */
  path: string
  durationMs: number
}

/** Records the user's voice, one recording at a time. */
export type Recorder = {
  /** Whether the microphone may be used. Asks the user, if the system still allows that. */
  permission(): Promise<boolean>
  /**
   * Resolves once recording has started. Discards a recording that is still running. Every
   * `everyMs`, `onMeter` reports the volume, in dB below the maximum, and the length so far.
   * `onLost` reports that the microphone is gone, for instance unplugged; `stop` then returns what
   * has been recorded.
   */
  start(
    everyMs: number,
    onMeter: (db: number, ms: number) => void,
    onLost: () => void,
  ): Promise<void>
  /** Resolves to null if nothing was being recorded. */
  stop(): Promise<Recorded | null>
}
