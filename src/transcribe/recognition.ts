import type { ItemKey } from '@/core/db/keys'
import type { Segmenter } from '@/transcripts/spoken/line-ends'
import type { TranscribeFailure } from './fail-text'

// Request and result of speech recognition.

/**
 * 1 while the audio is downloaded, 2 while it is recognised. Undefined if the audio was already on
 * the phone.
 */
export type Phase = 1 | 2

export type RecognitionRequest = {
  itemKey: ItemKey
  /** Id of the item's job, the same for every engine. */
  key: string
  audioUrl: string
  /** Returns the audio's new URL if the old one no longer works. */
  findAgain?(): Promise<string | null>
  /** A complete copy on the phone, used instead of `audioUrl`. */
  localAudio: string | null
  /** Folder where an interrupted job leaves its results for the next attempt. */
  workDir: string
  language: string
  durationHintSec: number | null
  signal: AbortSignal
  segment?: Segmenter
  /** Can be called repeatedly; the first call counts. */
  onRecognitionStart(): void
  /** From 0 to 99. */
  onProgress(percent: number, phase?: Phase): void
}

export type TranscriptResult = {
  srt: string
  /** Fingerprint of the recognised audio, for aligning the transcript with other copies. */
  standard: Uint8Array | null
  durationSec: number | null
  model: string
}

/** An expected failure. `code` is stored; unexpected failures are ordinary errors. */
export class TranscribeError extends Error {
  override name = 'TranscribeError'
  readonly code: TranscribeFailure | 'stopped'
  /** HTTP status of a server that refused the request. */
  readonly status?: number

  constructor(code: TranscribeFailure | 'stopped', status?: number) {
    super(status === undefined ? code : `${code} ${status}`)
    this.code = code
    this.status = status
  }
}

export const stopIfAborted = (signal: AbortSignal): void => {
  if (signal.aborted) throw new TranscribeError('stopped')
}
