/** The categories of speech points, in display order. */
export const SPEECH_CATS = ['shukuyaku', 'onbin', 'casual', 'zokugo', 'kansai', 'rough'] as const
export type SpeechCat = (typeof SPEECH_CATS)[number]

export const isSpeechCat = (cat: string): cat is SpeechCat =>
  (SPEECH_CATS as readonly string[]).includes(cat)
