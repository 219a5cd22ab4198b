import { type Token, toHiragana } from '@/analysis/tokens'
import type { WordTable } from '@/analysis/word-table'
import type { Word } from '@/analysis/words'

const LABELS: Readonly<Record<string, string>> = {
  名詞: '名词',
  動詞: '动词',
  形容詞: '形容词',
  副詞: '副词',
  連体詞: '连体词',
  感動詞: '感叹词',
  接続詞: '接续词',
  助詞: '助词',
  助動詞: '助动词',
  接頭詞: '接头词',
  記号: '符号',
}

export const posLabel = (pos: string): string => LABELS[pos] ?? '其他'

/** A saved speech point has the name of its kind there. */
export const isPos = (pos: string): boolean => pos in LABELS

const CONTENT = ['名詞', '動詞', '形容詞', '副詞', '連体詞', '感動詞', '接続詞']
/** Words that are explained by their uses alone. */
const GRAMMAR = /^名詞-非自立-助動詞語幹|^名詞-特殊|^名詞-接尾-助動詞語幹/

/** Whether the word means something by itself, so that Chinese can say it. */
export const isContentWord = ({ pos, posDetail, lemma }: Word): boolean =>
  CONTENT.includes(pos) &&
  !GRAMMAR.test(posDetail) &&
  /[ぁ-ゖァ-ヺ一-鿿々]/.test(lemma) &&
  !(posDetail.startsWith('名詞-非自立') && ['ん', 'の'].includes(lemma))

/** Counters and suffixes have glosses of their own: 本 is a book, and 三本 are three bottles. */
export const endingKey = (form: string): string => `〜${form}`

/** The key of a word's uses; scripts/make-zh-gloss/uses/ explains what their rows say. */
export const usesKey = (form: string): string => `＿${form}`

/** What kind of thing a noun names: 場所, or 手段 場所 for 車. */
export const kindKey = (noun: string): string => `∈${noun}`

/** Every way in which the word is said in Chinese, sense by sense. */
export const waysKey = (form: string): string => `→${form}`

/** Has the signs that Chinese writes otherwise, and in the same order what it writes: 辺 and 边. */
export const SIGNS = '＝'
/** The same for signs that are written otherwise in Taiwan and Hong Kong. */
export const TRADITIONAL_SIGNS = '＝繁'

/** The tokenizer takes 紙 in 高い紙 for an ending as well, which stand behind nouns, verbs and stems. */
export const isEnding = (
  tokens: readonly Token[],
  { posDetail, tokenStart }: Pick<Word, 'posDetail' | 'tokenStart'>,
): boolean => posDetail.startsWith('名詞-接尾') && isBeforeEnding(tokens[tokenStart - 1])

const isBeforeEnding = (token: Token | undefined) =>
  token !== undefined &&
  (['名詞', '動詞', '接頭詞', '記号'].includes(token.pos) || token.conj === 'ガル接続')

export type GlossTable = WordTable<string[]>

/** What the word is in Chinese. Words that are only written alike have their reading in the key. */
export function glossOf(table: GlossTable | null, lemma: string, reading: string): string[] {
  return table?.get(`${lemma}|${toHiragana(reading)}`) ?? table?.get(lemma) ?? []
}

/** The text with each sign as Chinese writes it: 渡辺 is 渡边. */
export const inChineseSigns = (text: string, table: GlossTable): string =>
  inOtherSigns(text, table.get(SIGNS))

export const inSimplified = (text: string, table: GlossTable): string =>
  inOtherSigns(text, table.get(TRADITIONAL_SIGNS))

const inOtherSigns = (text: string, [from = '', to = '']: readonly string[] = []) =>
  Array.from(text, sign => to[from.indexOf(sign)] ?? sign).join('')
