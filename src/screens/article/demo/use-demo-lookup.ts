import { useScene } from '@/core/state/frozen'
import type { LookupEntry } from '@/scenes/data/lookup'
import { useDemo } from '@/scenes/demo'
import { cardFields, useDictCard } from '@/translate/dict/dict-card'
import type { Lookup } from '@/translate/dict/LookupSheet'
import type { ArticleActions } from '../types'

/**
 * Returns the designed card of a word. Outside designed screens, other words are looked up in the
 * dictionary.
 */
export const useDemoLookup: ArticleActions['useLookup'] = ({ key }, row, word) => {
  const cue = row?.cue ?? null
  const block = word === null ? undefined : cue?.analysis.blocks[word]
  const designed = useDemo(({ lookup }) =>
    Object.values(lookup).find(
      ({ reading, lemma }) => reading === block?.top || lemma === block?.bottom,
    ),
  )
  const usesDictionary = !useScene() && !designed
  const found = useDictCard({
    cue,
    text: usesDictionary ? (block?.top ?? null) : null,
    block: word ?? undefined,
    itemKey: key,
  })
  if (!block) return null
  if (designed) return { card: designedCard(designed) }
  if (found) return { card: { ...cardFields(found.data), loading: found.loading } }
  const { top: reading, bottom } = block
  return { card: { reading, written: bottom ?? undefined, gloss: '', senses: [] } }
}

const designedCard = ({ reading, lemma, pos, zh, en, also }: LookupEntry): Lookup['card'] => ({
  reading,
  written: lemma,
  pos,
  gloss: zh,
  senses: en,
  // The card adds the label.
  ...(also.length > 0 && { alt: also.join('、') }),
})
