/** Recognises speech on this device, with models that it installs first. */
export type SpeechRecognition = {
  modelState(model: string): ModelState
  /** False for a device that can't run the model. */
  deviceSupports(model: string): boolean
  /**
   * Resolves once the model is installed and ready. It rejects with a `SpeechError`, also when it is
   * cancelled.
   */
  downloadModel(model: string): Promise<void>
  cancelDownload(model: string): void
  deleteModel(model: string): Promise<void>
  /** `file` is a file's address; `id` names the job for `cancel` and for its progress. */
  transcribe(id: string, model: string, file: string, language: string): Promise<Heard>
  /** `transcribe` of that job ends. */
  cancel(id: string): void
  onModel(listener: (event: ModelEvent) => void): () => void
  onProgress(listener: (event: { id: string; fraction: number }) => void): () => void
}

export type ModelState = {
  state: 'ready' | 'downloading' | 'none'
  /** What the model takes on the device. */
  bytes: number
}

export type ModelEvent = { model: string } & (
  | { phase: 'download'; fraction: number }
  | { phase: 'prepare' | 'ready' }
)

/** Engines answer with single words, in ms, or with segments and words, in s. */
export type Heard =
  | {
      durationSec: number
      /** `space`: a blank stands before the word. */
      timed: readonly { text: string; start: number; end: number; space?: boolean }[]
      speech?: readonly (readonly [from: number, to: number])[]
    }
  | ({ durationSec: number } & RecognitionAnswer)

export type RecognitionAnswer = {
  language?: string
  segments?: readonly {
    text?: string
    start?: number
    end?: number
    no_speech_prob?: number
    avg_logprob?: number
    compression_ratio?: number
  }[]
  words?: readonly { word?: string; start?: number; end?: number }[]
}

export type SpeechFailure = 'no-model' | 'bad-audio' | 'no-space' | 'load-failed' | 'failed'

export class SpeechError extends Error {
  override name = 'SpeechError'
  readonly code: SpeechFailure

  constructor(code: SpeechFailure, reason: string = code) {
    super(reason)
    this.code = code
  }
}
