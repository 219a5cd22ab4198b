import type { CueTime, Failed, FetchCopy, Waiting } from '@/platform/audio/types'

export type PlayerStatus = {
  positionMs: number
  /** Null while the player doesn't know it. */
  durationMs: number | null
  playing: boolean
  waiting?: Waiting
  /** Stands at the end, having played to it. A pause just before it is none. */
  ended: boolean
  /** The media broke off; playing again loads it anew. */
  failed?: Failed
}

/** What makes sound or picture for the playback core: the audio player or a video view. */
export type PlayerBackend = {
  /**
   * Replaces what is loaded. Resolves when it can play, standing at 0 and without cues. With
   * `playsAtOnce` the sound may begin before that.
   */
  load(address: string, playsAtOnce?: boolean, fetchCopy?: FetchCopy): Promise<void>
  setCues(cues: readonly CueTime[]): void
  play(): void
  pause(): void
  /** Resolves once the player stands there. */
  seek(ms: number): Promise<void>
  setRate(factor: number): void
  getStatus(): Promise<PlayerStatus>
}
