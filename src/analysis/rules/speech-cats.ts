/** The categories of colloquial speech points, as they are listed. */
export const SPEECH_CATS = ['shukuyaku', 'onbin', 'casual', 'zokugo', 'kansai', 'rough'] as const
export type SpeechCat = (typeof SPEECH_CATS)[number]
