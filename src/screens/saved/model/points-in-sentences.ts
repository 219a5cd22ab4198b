import { analyzeCues } from '@/analysis/item-study'
import type { RuleHit } from '@/analysis/rules/engine/match'
import { hasKana } from '@/analysis/tokens'
import type { SavedWord } from '@/core/db/saved-records'
import { canUseNow } from '@/core/gate/gate'
import { cueList } from '@/transcripts/subtitles/cue'
import { pointOf } from './word-view'

type Met = Pick<SavedWord, 'lemma' | 'savedAt'> & { sentence: string }

/** Cached speech points by word and sentence; null for a word that isn't one. */
const cache = new Map<string, RuleHit | null>()

const nameOf = ({ lemma, sentence }: Met) => `${lemma}\n${sentence}`

const isMet = (word: SavedWord): word is SavedWord & Met =>
  // Only Japanese has speech points, whatever language the user studies now.
  Boolean(word.sentence) && hasKana(word.sentence!)

/** Returns the cached results by word id. */
export const knownPoints = (words: readonly SavedWord[]): Map<string, RuleHit | null> =>
  new Map(
    words.filter(isMet).flatMap(word => {
      const hit = cache.get(nameOf(word))
      return hit === undefined ? [] : [[word.id, hit]]
    }),
  )

/**
 * Analyses the sentences that aren't in the cache, and calls `onFound` after each batch. A stored
 * analysis is only valid for the same set of lines. Batches are therefore months: a new word makes
 * its own month run again, not years of words.
 */
export async function findPoints(
  words: readonly SavedWord[],
  { onFound, isWanted }: { onFound: () => void; isWanted: () => boolean },
): Promise<void> {
  const months = new Map<string, Met[]>()
  for (const word of words.filter(isMet)) {
    if (cache.has(nameOf(word))) continue
    const month = word.savedAt.slice(0, 7)
    months.set(month, [...(months.get(month) ?? []), word])
  }
  for (const met of months.values()) {
    const lines = met.map(({ sentence }) => ({ begin: 0, end: 0, text: sentence, ruby: [] }))
    const cues = await analyzeCues('saved-words', cueList(lines), 'ja')
    // The analysis is only available to signed-in users.
    if (!isWanted() || !canUseNow()) return
    met.forEach((word, i) => {
      cache.set(nameOf(word), pointOf(word.lemma, cues[i]?.analysis.hits ?? []))
    })
    onFound()
  }
}
