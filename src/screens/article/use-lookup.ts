import { useSavedWords } from '@/core/db/live-queries'
import { sentenceNo } from '@/core/db/sentence-no'
import { useScene } from '@/core/state/frozen'
import type { LookupEntry } from '@/scenes/data/lookup'
import { useDemo } from '@/scenes/demo'
import { cardFields, toggleLiveWord, useDictCard } from '@/translate/dict/dict-card'
import type { Lookup } from '@/translate/dict/LookupSheet'
import { savedIdOf } from '@/translate/dict/saved-word'
import type { ArticleRow, ArticleView } from './types'

/** What is known of a word of the row; null while none is looked up. */
export function useArticleLookup(
  view: ArticleView,
  row: ArticleRow | undefined,
  word: number | null,
): Lookup | null {
  const { key, title, demo } = view
  const cue = row?.cue ?? null
  const lineNo = row && sentenceNo(row.index)
  const block = word === null ? undefined : cue?.analysis.blocks[word]
  const designed = useDemo(({ lookup }) =>
    demo
      ? Object.values(lookup).find(
          ({ reading, lemma }) => reading === block?.top || lemma === block?.bottom,
        )
      : undefined,
  )
  const isDesigned = useScene() || designed !== undefined
  const found = useDictCard({
    cue,
    text: isDesigned ? null : (block?.top ?? null),
    block: word ?? undefined,
    itemKey: key,
  })
  const savedWords = useSavedWords()
  if (!block) return null
  if (!found) {
    const { top: reading, bottom } = block
    const bare = { reading, written: bottom ?? undefined, gloss: '', senses: [] }
    return { card: designed ? designedCard(designed) : bare }
  }
  const card = { ...cardFields(found.data), loading: found.loading }
  if (demo) return { card }
  const savedId = savedIdOf(savedWords, {
    save: found.data.save,
    // Others in the line may read the same.
    text: block.bottom ?? block.top,
    at: { episodeId: key, cueIndex: lineNo },
  })
  const place = { cue, lineNo, episodeId: key, episodeTitle: title }
  const toggle = () => toggleLiveWord(found, savedId, place)
  return { card, lang: cue?.sourceLang, save: { saved: savedId !== null, toggle } }
}

const designedCard = ({ reading, lemma, pos, zh, en, also }: LookupEntry): Lookup['card'] => ({
  reading,
  written: lemma,
  pos,
  gloss: zh,
  senses: en,
  // The card itself says what these are.
  ...(also.length > 0 && { alt: also.join('、') }),
})
