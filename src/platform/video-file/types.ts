import type { Ref } from 'react'

// Plays one of the app's own video files, with the platform's controls over the picture.

export type VideoFileProps = {
  /** There once the file is open. */
  ref?: Ref<VideoFileHandle>
  /** A path of the `files` capability. */
  file: string
  /** Told at least every 250 ms while it plays, and of every change at once. */
  onStatus(status: VideoFileStatus): void
}

export type VideoFileStatus = {
  positionMs: number
  /** Null while it isn't known. */
  durationMs: number | null
  playing: boolean
  /** Has played to the end and stands there. */
  ended: boolean
  /** The file can't be played. */
  failed: boolean
}

export type VideoFileHandle = {
  play(): void
  pause(): void
  seekTo(ms: number): void
  /** 1 is the speed of the recording. */
  setRate(factor: number): void
  /** Rejects where the platform refuses. */
  fillScreen(): Promise<void>
}
