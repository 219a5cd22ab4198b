import { useEffect, useState } from 'react'
import { langOfLines } from '@/analysis/articles/article-lang'
import { hasKana, hasKanji, isKanaOnly } from '@/analysis/tokens'
import { convertTyped, TYPED_ID, type TypedResult } from '@/clips/typed-lookup'
import { useSavedWords } from '@/core/db/live-queries'
import type { SavedWord } from '@/core/db/saved-records'
import { useStudyLang } from '@/core/lang/current'
import { cardFields, toggleWordMet, useDictCard } from '@/translate/dict/dict-card'
import { LookupSheet } from '@/translate/dict/LookupSheet'
import { GLOSS_GAP, startingWith } from '@/translate/dict/meaning'
import { OverTabs } from '@/ui/skin/frost-kit'
import type { SavedWordView } from '../model/word-view'

export type KeptWordProps = {
  word: SavedWord
  kind: SavedWordView['kind']
  onClose: () => void
}

/** A saved word as its record tells, until it is known what else there is to say of it. */
export function KeptWordSheet({ word, kind, onClose }: KeptWordProps) {
  const isSaved = useSavedWords().some(({ id }) => id === word.id)
  const { lemma, gloss } = word
  const reading = word.reading || lemma
  // It may be of another language than the one now studied, and only Japanese has a dictionary,
  // which doesn't know the speech points. All Japanese words have a reading; Chinese ones are in
  // kanji alone.
  const isInDictionary = kind === 'word' && hasKana(reading)
  const guessed = langOfLines(null, useStudyLang(), [lemma])
  const lang = isInDictionary ? 'ja' : guessed
  // The translator may know by now what it couldn't say when the word was saved.
  const isAsked = isInDictionary || gloss === ''
  /** Null when nothing was found. */
  const [found, setFound] = useState<TypedResult | null>()
  useEffect(() => {
    if (isAsked) void convertTyped(lemma, lang).then(typed => setFound(readAs(word.reading, typed)))
  }, [isAsked, lemma, lang, word.reading])
  const one = found?.kind === 'word' ? found : null
  const explained = useDictCard({
    cue: one?.cue ?? null,
    text: one?.cue.analysis.blocks[one.block]?.top ?? null,
    block: one?.block,
    itemKey: TYPED_ID,
  })
  const isUnderWay = isAsked && (found === undefined || explained?.loading === true)
  const kept = {
    reading,
    ...(reading !== lemma && { written: lemma }),
    gloss,
    senses: [],
    isAsked: gloss === '' && isUnderWay,
  }
  const card = explained && !explained.loading ? withKept(gloss, cardFields(explained.data)) : kept
  const toggle = () => toggleWordMet(word, isSaved ? word.id : null, word)
  return (
    <OverTabs onClose={onClose}>
      <LookupSheet lookup={{ card, lang, save: { saved: isSaved, toggle } }} onClose={onClose} />
    </OverTabs>
  )
}

/** Alone, 後 might be ご. It was saved as its line reads it. */
function readAs(reading: string, typed: TypedResult | null): TypedResult | null {
  if (typed?.kind !== 'word' || !isKanaOnly(reading)) return typed
  const { cue, block } = typed
  const blocks = cue.analysis.blocks.map((one, i) =>
    i === block && one.bottom ? { ...one, top: reading } : one,
  )
  return { ...typed, cue: { ...cue, analysis: { ...cue.analysis, blocks } } }
}

/** What the word meant where it was saved comes first here too. */
function withKept<Card extends { gloss: string }>(gloss: string, card: Card): Card {
  const kept = hasKanji(gloss) ? gloss.split(GLOSS_GAP)[0] : null
  return { ...card, gloss: startingWith(kept, card.gloss.split(GLOSS_GAP)).join(GLOSS_GAP) }
}
