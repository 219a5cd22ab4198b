import type { Ref } from 'react'

// Plays one of the app's own video files, with the platform's controls.

export type VideoFileProps = {
  /** Set once the file is open. */
  ref?: Ref<VideoFileHandle>
  /** Path of one of the app's files. */
  file: string
  /** Called at every change, and at least every 250 ms during playback. */
  onStatus(status: VideoFileStatus): void
}

export type VideoFileStatus = {
  positionMs: number
  /** Null while unknown. */
  durationMs: number | null
  playing: boolean
  /** Whether playback has reached the end and stopped there. */
  ended: boolean
  /** Whether the file can't be played. */
  failed: boolean
}

export type VideoFileHandle = {
  play(): void
  pause(): void
  seekTo(ms: number): void
  /** 1 is the original speed. */
  setRate(factor: number): void
  /** Rejects if the platform refuses. */
  fillScreen(): Promise<void>
}
