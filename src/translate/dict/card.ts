import { toTopKana, type WordBlock } from '@/analysis/blocks'
import { hasKanji, isKanaOnly, isKatakanaOnly } from '@/analysis/tokens'
import { joinWords, type Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { compoundAround } from './compound'
import { type Dictionaries, isWord } from './dictionaries'
import { bestReading, type DictEntry, findEntry } from './entries'
import { chineseOf, GLOSS_GAP, startingWith } from './meaning'
import { withMissingMarks } from './missing-marks'
import {
  countInChinese,
  isOneByOne,
  joinNumber,
  measureInTranslation,
  NOUN,
  numberAround,
} from './number-unit'
import { asAbility, plainWord } from './plain-word'
import { displaySenses } from './senses'
import { usesInLine } from './uses'
import { withItsForm } from './word-form'
import { endingKey, type GlossTable, posLabel } from './words'

/** What the translator is asked for when the dictionary has nothing. */
export type MissingWord = { word: string; reading: string }

export type DictCard = {
  /** What stands there large: the reading, or the word itself. */
  reading: string
  /** The word as it is written, where that differs. */
  written?: string
  pos?: string
  freq?: string
  /** Chinese; empty when there is none. */
  gloss: string
  /** English; of a particle or an ending its other uses in Chinese. */
  senses: string[]
  /** Other ways to write it. */
  alt?: string
  note?: string
  missing?: MissingWord
  /** The translator has yet to say what the word means. */
  isAsked?: true
  /** The translator's answer, and who gave it. */
  fallback?: { text: string; source: string }
  /** What a saved word keeps. */
  save: { lemma: string; reading: string; pos: string; gloss: string }
}

const NOT_FOUND = '词典里没有找到这个词'

const MAX_SENSES = 3

/** Explains the word that a block of the line shows. */
export function cardAt(
  written: AnalyzedLine,
  block: Pick<WordBlock, 'top' | 'start' | 'end'>,
  dictionaries: Dictionaries,
): DictCard | null {
  const line = withMissingMarks(written)
  const { words, added } = line
  const { top } = block
  const start = block.start + added.filter(at => at <= block.start).length
  const end = block.end + added.filter(at => at < block.end).length
  const shown = words.filter(word => start < word.end && word.start < end)
  if (!shown[0]) return null
  // アイスクリーム is one block, and two words for the tokenizer.
  const isLoanWord = shown.length > 1 && shown.every(({ surface }) => isKatakanaOnly(surface))
  if (isLoanWord) return cardOfWord(line, joinWords(shown, NOUN), dictionaries)
  const at = words.indexOf(shown[0])
  // Books read 宇宙 as そら, and 宇宙船 as ふね, which is one word then.
  const isOne = shown.every(({ surface }) => /^[一-\u9fff々]+$/.test(surface))
  const word = shown.length > 1 && isOne ? joinWords(shown, NOUN) : shown[0]
  const isGiven = hasKanji(word.surface) && isKanaOnly(top) && toTopKana(word.reading) !== top
  return isGiven && !numberAround(words, at)
    ? cardOfWord(line, { ...word, reading: top }, dictionaries)
    : cardOf(line, at, dictionaries)
}

/** Explains a word of a line, or the number of which it is a part. */
export function cardOf(line: AnalyzedLine, at: number, dictionaries: Dictionaries): DictCard {
  const word = line.words[at]!
  const parts = numberAround(line.words, at)
  if (!parts || isOneByOne(parts)) return cardOfWord(line, word, dictionaries)
  const number = joinNumber(parts)
  if (isWord(dictionaries, number)) return cardOfWord(line, number, dictionaries)
  const { chinese } = dictionaries
  // In English only the counter has an explanation.
  if (!chinese) return cardOfWord(line, parts.at(-1)!, dictionaries)
  return cardOfNumber(line, number, parts, chinese)
}

function cardOfNumber(
  line: AnalyzedLine,
  { surface, reading }: Word,
  parts: readonly Word[],
  chinese: GlossTable,
): DictCard {
  const gloss = countInChinese(parts, counter =>
    startingWith(
      measureInTranslation(line, counter) ?? usesInLine(chinese, line, counter)?.here,
      chinese.get(endingKey(counter.lemma)) ?? [counter.surface],
    ),
  ).join(GLOSS_GAP)
  return {
    reading: reading || surface,
    ...(reading && { written: surface }),
    pos: posLabel('名詞'),
    gloss,
    senses: [],
    save: { lemma: surface, reading, pos: '名詞', gloss },
  }
}

function lemmaReading(entry: DictEntry | null, { surface, lemma, reading }: Word): string {
  if (entry) return bestReading(entry, reading)
  return hasKanji(lemma) && surface === lemma ? reading : ''
}

function cardOfWord(line: AnalyzedLine, found: Word, dictionaries: Dictionaries): DictCard {
  const { tokens, words } = line
  const word = plainWord(tokens, found, dictionaries)
  const { surface, lemma, pos } = word
  const { entries, chinese } = dictionaries
  const isAble = asAbility(found, dictionaries) !== null
  const entry = findEntry(entries, word)
  const reading = lemmaReading(entry, word)
  const head = reading || lemma
  const compound = compoundAround(words, words.indexOf(found), dictionaries)
  const { glosses, otherUses } = chinese
    ? chineseOf(line, { word, entry, reading }, { entries, chinese }, compound)
    : { glosses: [] }
  const english = entry ? displaySenses(entry, word).map(glosses => glosses.join('; ')) : []
  const senses = otherUses ?? english
  const gloss = glosses.join(GLOSS_GAP)
  const alt = entry?.kanji.filter(form => form !== lemma).slice(0, 3) ?? []
  const isUnknown = gloss === '' && senses.length === 0
  return {
    reading: head,
    ...(head !== lemma && { written: lemma }),
    pos: posLabel(pos),
    ...(entry?.common && { freq: '常用' }),
    gloss: withItsForm(line, { word, entry, isAble }, glosses, chinese).join(GLOSS_GAP),
    senses: senses.slice(0, MAX_SENSES),
    ...(alt.length > 0 && { alt: alt.join('、') }),
    ...(isUnknown && { note: NOT_FOUND }),
    ...((isUnknown || (chinese && gloss === '')) && {
      missing: { word: surface, reading: word.reading },
    }),
    save: { lemma, reading, pos, gloss: gloss || (senses[0] ?? '') },
  }
}
