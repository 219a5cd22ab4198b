import { langOfLines } from '@/analysis/articles/article-lang'
import { useSavedWords } from '@/core/db/live-queries'
import type { SavedWord } from '@/core/db/saved-records'
import { useStudyLang } from '@/core/lang/current'
import { toggleWordMet } from '@/translate/dict/dict-card'
import { LookupSheet } from '@/translate/dict/LookupSheet'
import { OverTabs } from '@/ui/skin/frost-kit'

type Props = { word: SavedWord; onClose: () => void }

/** A saved word as its record tells, for one that no dictionary here knows. */
export function KeptWordSheet({ word, onClose }: Props) {
  const isSaved = useSavedWords().some(({ id }) => id === word.id)
  const { lemma, gloss } = word
  const card = {
    reading: lemma,
    gloss,
    senses: [],
    ...(!gloss && { note: '词典里没有找到这个词' }),
  }
  const lang = langOfLines(null, useStudyLang(), [lemma])
  const toggle = () => toggleWordMet(word, isSaved ? word.id : null, word)
  return (
    <OverTabs onClose={onClose}>
      <LookupSheet lookup={{ card, lang, save: { saved: isSaved, toggle } }} onClose={onClose} />
    </OverTabs>
  )
}
