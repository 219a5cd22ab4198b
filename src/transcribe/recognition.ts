import type { ItemKey } from '@/core/db/keys'
import type { Segmenter } from '@/transcripts/spoken/line-ends'
import type { TranscribeFailure } from './fail-text'

// What recognising the speech of an item takes and gives.

/** 1 while the audio is fetched, 2 while it is recognised; absent when it was on the phone. */
export type Phase = 1 | 2

export type RecognitionRequest = {
  itemKey: ItemKey
  /** Names the job of the item wherever it runs. */
  key: string
  audioUrl: string
  /** Where the audio has gone, once that address leads nowhere. */
  findAgain?(): Promise<string | null>
  /** A complete copy on the phone, used instead of the address. */
  localAudio: string | null
  /** Where what a broken-off job has got so far waits for the next. */
  workDir: string
  language: string
  durationHintSec: number | null
  signal: AbortSignal
  segment?: Segmenter
  /** It may be called often; the first call counts. */
  onRecognitionStart(): void
  /** From 0 to 99. */
  onProgress(percent: number, phase?: Phase): void
}

export type TranscriptResult = {
  srt: string
  /** The signature of the audio that was heard, for other copies of it. */
  standard: Uint8Array | null
  durationSec: number | null
  model: string
}

/** `code` is what is stored; unexpected failures stay ordinary errors. */
export class TranscribeError extends Error {
  override name = 'TranscribeError'
  readonly code: TranscribeFailure | 'stopped'
  /** Of a server that refused. */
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
