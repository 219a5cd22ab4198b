import { laterPart } from '@/core/later-part'

/** The rules and readings of Japanese are too heavy for the first page. */
export const japaneseAnalysis = laterPart<typeof import('./japanese').analyzeJapanese>()
