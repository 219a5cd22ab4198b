import type { SavedWord } from '@/core/db/saved-records'

/** A word is saved only once, wherever the user meets it. */
export const savedWordId = (lemma: string, reading: string): string => `${lemma}|${reading}`

/**
 * Version of the readings. Raise it when words that are often saved get other readings. A
 * device leaves words alone that another device has looked up with a newer version, or the two
 * would keep correcting each other.
 */
export const READINGS_VERSION = 2

type ShownWord = {
  save: Pick<SavedWord, 'lemma' | 'reading'>
  /** The text that the user tapped, or the saved word that they opened. */
  text?: string
  /** The line that the word is in. */
  at?: Pick<SavedWord, 'episodeId' | 'cueIndex'>
}

/**
 * Returns the id under which the word is saved, or null. If the app now splits or reads the line
 * differently than when the word was saved, the line identifies the word.
 */
export function savedIdOf(
  words: readonly SavedWord[],
  { save, text, at }: ShownWord,
): string | null {
  // The same word can be capitalised, at the start of a sentence.
  const id = savedWordId(save.lemma, save.reading).toLowerCase()
  const saved = words.find(word => word.id.toLowerCase() === id)
  if (saved) return saved.id
  const isHere = ({ episodeId, cueIndex }: SavedWord) =>
    at?.cueIndex !== undefined && episodeId === at.episodeId && cueIndex === at.cueIndex
  const isSame = ({ lemma, reading }: SavedWord) =>
    lemma === save.lemma || (text !== undefined && [lemma, reading].includes(text))
  return words.find(word => isHere(word) && isSame(word))?.id ?? null
}
