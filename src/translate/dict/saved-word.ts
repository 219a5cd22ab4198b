import type { SavedWord } from '@/core/db/saved-records'

/** A word is saved once, wherever it was met. */
export const savedWordId = (lemma: string, reading: string): string => `${lemma}|${reading}`

/**
 * Counts up when words that are often saved come to be read otherwise. A device leaves alone what
 * another has looked up by newer readings: else the two would go on correcting each other.
 */
export const READINGS = 2

type Looked = {
  save: Pick<SavedWord, 'lemma' | 'reading'>
  /** The text that was tapped, or that led here from the saved words. */
  text?: string
  /** The line in which it stands. */
  at?: Pick<SavedWord, 'episodeId' | 'cueIndex'>
}

/**
 * The id under which a word is among the saved ones, or null. The app may read or cut its line
 * otherwise than when it was saved; then the line tells that it is the same word.
 */
export function savedIdOf(words: readonly SavedWord[], { save, text, at }: Looked): string | null {
  // What begins a sentence in one line stands within it in another.
  const id = savedWordId(save.lemma, save.reading).toLowerCase()
  const saved = words.find(word => word.id.toLowerCase() === id)
  if (saved) return saved.id
  const isHere = ({ episodeId, cueIndex }: SavedWord) =>
    at?.cueIndex !== undefined && episodeId === at.episodeId && cueIndex === at.cueIndex
  const isSame = ({ lemma, reading }: SavedWord) =>
    lemma === save.lemma || (text !== undefined && [lemma, reading].includes(text))
  return words.find(word => isHere(word) && isSame(word))?.id ?? null
}
