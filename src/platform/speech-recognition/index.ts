import type { SpeechRecognition } from './types'

/** Null where nothing can recognise speech. No module for phones is built in yet. */
export const speechRecognition: SpeechRecognition | null = null
