import { primaryLanguage } from '../lang/language-name'

/** A transcript as a podcast feed names it. */
export type TranscriptLink = { url: string; type: string; language?: string }

export type TranscriptFormat = 'srt' | 'vtt' | 'json'

// The best first.
const TYPES: readonly [TranscriptFormat, RegExp][] = [
  ['srt', /subrip|srt/i],
  ['vtt', /vtt/i],
  ['json', /json/i],
]

export const transcriptFormat = (type: string): TranscriptFormat | undefined =>
  TYPES.find(([, types]) => types.test(type))?.[0]

/**
 * The link whose format serves best, or null when none can be read. One in the language that is
 * spoken comes before any translation.
 */
export function pickTranscript<T extends TranscriptLink>(
  links: readonly T[],
  spoken?: string,
): T | null {
  const isSpoken = ({ language }: T) =>
    !language || !spoken || primaryLanguage(language) === primaryLanguage(spoken)
  const picked = [links.filter(isSpoken), links].flatMap(some =>
    TYPES.map(([format]) => some.find(({ type }) => transcriptFormat(type) === format)),
  )
  return picked.find(link => link !== undefined) ?? null
}
