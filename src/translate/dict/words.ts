import { toHiragana } from '@/analysis/tokens'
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

const CONTENT = ['名詞', '動詞', '形容詞', '副詞', '連体詞', '感動詞', '接続詞']
const PERSON = /^名詞-固有名詞-人名/

/** Whether the word means something by itself, so that Chinese can say it. */
export const isContentWord = ({ pos, posDetail, lemma }: Word): boolean =>
  CONTENT.includes(pos) &&
  !PERSON.test(posDetail) &&
  /[ぁ-ゖァ-ヺ一-鿿々]/.test(lemma) &&
  !(posDetail.startsWith('名詞-非自立') && ['ん', 'の'].includes(lemma))

/** Counters and suffixes have glosses of their own: 本 is a book, and 三本 are three bottles. */
export const endingKey = (form: string): string => `〜${form}`

export const isEnding = ({ posDetail }: Pick<Word, 'posDetail'>): boolean =>
  posDetail.startsWith('名詞-接尾')

export type GlossTable = Readonly<Record<string, string[]>>

/** What the word is in Chinese. Words that are only written alike have their reading in the key. */
export function glossOf(table: GlossTable | null, lemma: string, reading: string): string[] {
  const keys = [`${lemma}|${toHiragana(reading)}`, lemma]
  const key = keys.find(one => table && Object.hasOwn(table, one))
  return (key && table?.[key]) || []
}
