import { useSavedWords } from '@/core/db/live-queries'
import { sentenceNo } from '@/core/db/sentence-no'
import { cardFields, toggleLiveWord, useDictCard } from '@/translate/dict/dict-card'
import { savedIdOf } from '@/translate/dict/saved-word'
import type { ArticleActions } from './types'

export const useLiveLookup: ArticleActions['useLookup'] = ({ key, title }, row, word) => {
  const cue = row?.cue ?? null
  const lineNo = row && sentenceNo(row.index)
  const block = word === null ? undefined : cue?.analysis.blocks[word]
  const found = useDictCard({
    cue,
    text: block?.top ?? null,
    block: word ?? undefined,
    itemKey: key,
  })
  const savedWords = useSavedWords()
  if (!block || !found) return null
  const savedId = savedIdOf(savedWords, {
    save: found.data.save,
    // Other words in the line can have the same reading.
    text: block.bottom ?? block.top,
    at: { episodeId: key, cueIndex: lineNo },
  })
  const place = { cue, lineNo, episodeId: key, episodeTitle: title }
  const toggle = () => toggleLiveWord(found, savedId, place)
  return {
    card: { ...cardFields(found.data), loading: found.loading },
    lang: cue?.sourceLang,
    save: { saved: savedId !== null, toggle },
  }
}
