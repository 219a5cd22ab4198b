import { analyzeCues } from '@/analysis/item-study'
import type { RuleHit } from '@/analysis/rules/engine/match'
import { hasKana } from '@/analysis/tokens'
import type { SavedWord } from '@/core/db/saved-records'
import { canUseNow } from '@/core/gate/gate'
import { cueList } from '@/transcripts/subtitles/cue'
import { pointOf } from './word-view'

type Met = Pick<SavedWord, 'lemma' | 'savedAt'> & { sentence: string }

/** Null for a word that is no speech point in its sentence. */
const known = new Map<string, RuleHit | null>()

const nameOf = ({ lemma, sentence }: Met) => `${lemma}\n${sentence}`

const isMet = (word: SavedWord): word is SavedWord & Met =>
  // Only Japanese has speech points, whatever is studied by now.
  Boolean(word.sentence) && hasKana(word.sentence!)

/** By the words' ids, as far as their sentences are analysed. */
export const knownPoints = (words: readonly SavedWord[]): Map<string, RuleHit | null> =>
  new Map(
    words.filter(isMet).flatMap(word => {
      const hit = known.get(nameOf(word))
      return hit === undefined ? [] : [[word.id, hit]]
    }),
  )

/**
 * Analyses the sentences that aren't yet, and tells after each part of them. An analysis is kept
 * for the same lines together, so they go by month: a new word has those of its own month done
 * again, and not those of years.
 */
export async function findPoints(
  words: readonly SavedWord[],
  { onFound, isWanted }: { onFound: () => void; isWanted: () => boolean },
): Promise<void> {
  const months = new Map<string, Met[]>()
  for (const word of words.filter(isMet)) {
    if (known.has(nameOf(word))) continue
    const month = word.savedAt.slice(0, 7)
    months.set(month, [...(months.get(month) ?? []), word])
  }
  for (const met of months.values()) {
    const lines = met.map(({ sentence }) => ({ begin: 0, end: 0, text: sentence, ruby: [] }))
    const cues = await analyzeCues('saved-words', cueList(lines), 'ja')
    // Nothing is analysed for who has signed out.
    if (!isWanted() || !canUseNow()) return
    met.forEach((word, i) => {
      known.set(nameOf(word), pointOf(word.lemma, cues[i]?.analysis.hits ?? []))
    })
    onFound()
  }
}
