import { lemmaOf } from '@/analysis/generic'
import type { StudyCue } from '@/analysis/item-study'
import { loadEntries, readBundledJson } from '@/analysis/setup'
import { tokenizeLines } from '@/analysis/tokenizer/service'
import { hasKanji } from '@/analysis/tokens'
import { groupWords, type Word } from '@/analysis/words'
import { nativeLangNow, studyLangNow } from '@/core/lang/current'
import { isChineseLang, isJapanese } from '@/core/lang/packs'
import { stat } from '@/core/telemetry-facade'
import { mt, mtPair } from '../mt'
import { useMtStatus } from '../mt-stores'
import { mtSourceOf } from '../providers'
import {
  bestReading,
  buildIndex,
  type DictEntry,
  type DictIndex,
  type EntryRow,
  findEntry,
} from './entries'
import { displaySenses } from './senses'
import { endingKey, glossOf, isContentWord, isEnding, posLabel } from './words'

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
  senses: string[]
  /** Other ways to write it. */
  alt?: string
  note?: string
  missing?: MissingWord
  /** The translator's answer, and who gave it. */
  fallback?: { text: string; source: string }
  /** What a saved word keeps. */
  save: { lemma: string; reading: string; pos: string; gloss: string }
}

/** A word is saved once, wherever it was met. */
export const savedWordId = (lemma: string, reading: string): string => `${lemma}|${reading}`

export const writtenLine = ({ kanjiLine, text }: StudyCue): string => kanjiLine || text

let dictionary: Promise<DictIndex> | null = null

function loadDictionary(): Promise<DictIndex> {
  dictionary ??= readBundledJson('/dict/jmdict-lite.json').then(
    rows => buildIndex(rows as EntryRow[]),
    error => {
      dictionary = null
      throw error
    },
  )
  return dictionary
}

const getChinese = loadEntries<string[]>(
  '/dict/zh-gloss.json',
  '中文词义表读取失败，这次查词不配中文',
  readBundledJson,
)

/** A card with the tapped text alone. */
export const bareCard = (tapped: string): DictCard => ({
  reading: tapped,
  gloss: '',
  senses: [],
  save: { lemma: tapped, reading: tapped, pos: '', gloss: '' },
})

const NOT_FOUND = '词典里没有找到这个词'

function failureCard(tapped: string, error: unknown): DictCard {
  const isLate = error instanceof Error && error.message.includes('超时')
  return { ...bareCard(tapped), note: `词典暂时用不了：${isLate ? '读词典超时' : '词典没读出来'}` }
}

/** Explains the word at the tapped block of a line. `block` is -1 for a text that no block shows. */
export async function lookupBlock(cue: StudyCue, block: number, tapped: string): Promise<DictCard> {
  stat('lookup')
  const lang = studyLangNow()
  if (!isJapanese(lang)) {
    const save = { lemma: lemmaOf(lang, tapped), reading: '', pos: '', gloss: '' }
    return { ...bareCard(tapped), save, missing: { word: tapped, reading: '' } }
  }
  let word: Word | null
  try {
    word = await wordAt(cue, block)
  } catch (error) {
    console.warn('[Tavolin] 查词时分词失败：', error)
    return failureCard(tapped, error)
  }
  if (!word)
    return { ...bareCard(tapped), note: NOT_FOUND, missing: { word: tapped, reading: tapped } }
  try {
    return await cardOf(word)
  } catch (error) {
    console.warn('[Tavolin] 查词失败：', error)
    return failureCard(tapped, error)
  }
}

export const lookupInCue = (cue: StudyCue, tapped: string): Promise<DictCard> =>
  lookupBlock(
    cue,
    cue.analysis.blocks.findIndex(({ top }) => top === tapped),
    tapped,
  )

async function wordAt(cue: StudyCue, block: number): Promise<Word | null> {
  const place = cue.analysis.blocks[block]
  if (!place) return null
  const { tokens } = await tokenizeLines([writtenLine(cue)])
  const words = groupWords(tokens[0]!)
  return (
    words.find(({ start, end }) => start <= place.start && place.start < end) ??
    words.find(({ start, end }) => start < place.end && place.start < end) ??
    null
  )
}

function lemmaReading(entry: DictEntry | null, { surface, lemma, reading }: Word): string {
  if (entry) return bestReading(entry, reading)
  return hasKanji(lemma) && surface === lemma ? reading : ''
}

async function cardOf(word: Word): Promise<DictCard> {
  const { surface, lemma, pos } = word
  const entry = findEntry(await loadDictionary(), word)
  const reading = lemmaReading(entry, word)
  const head = reading || lemma
  const hasChinese = isContentWord(word) && isChineseLang(nativeLangNow())
  const table = hasChinese ? await getChinese() : null
  // ばか is explained by the entry 馬鹿.
  const forms = [lemma, ...(entry?.kanji ?? [])]
  const keys = isEnding(word) ? forms.map(endingKey) : forms
  const chinese = keys.map(key => glossOf(table, key, reading)).find(one => one.length > 0) ?? []
  const senses = (entry ? displaySenses(entry, word) : []).map(glosses => glosses.join('; '))
  const alt = entry?.kanji.filter(form => form !== lemma).slice(0, 3) ?? []
  return {
    reading: head,
    ...(head !== lemma && { written: lemma }),
    pos: posLabel(pos),
    ...(entry?.common && { freq: '常用' }),
    gloss: chinese.join('\u3000'),
    senses: senses.slice(0, 3),
    ...(alt.length > 0 && { alt: alt.join('、') }),
    ...(!entry &&
      chinese.length === 0 && {
        note: NOT_FOUND,
        missing: { word: surface, reading: word.reading },
      }),
    save: { lemma, reading, pos, gloss: senses[0] ?? '' },
  }
}

/** Asks the translator what the word means in its line. Null while translation is off. */
export async function mtGloss(
  cue: StudyCue,
  { word, reading }: MissingWord,
): Promise<DictCard['fallback'] | null> {
  const { status } = useMtStatus.getState()
  if (!status?.enabled) return null
  const text = writtenLine(cue)
  const answer = await mt.translate({ task: 'gloss', text, word, reading, ...mtPair() })
  if (!('text' in answer) || answer.text === '') return null
  return { text: answer.text, source: mtSourceOf(status.via ?? status.provider) }
}
