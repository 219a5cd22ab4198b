import { PRINTED_FORMS } from '@/analysis/printed-forms'
import { isTagged, textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'

// A line as the rows of uses look at it. Each sign stays in its place.

/** One sign for each end of a sentence, also where the line ends without any, 嘘 for 噓, ない for 無い. */
export const withEnds = (line: string): string =>
  `${line
    // Captions have a space where writing has a mark: 今日は 雨だ.
    .replace(/(?<=[ぁ-ヿ一-龥々])[ 　](?=[ぁ-ヿ一-龥々\d])/g, '、')
    .replace(/[㐀-\u9fff]/g, sign => PRINTED_FORMS.get(sign) ?? sign)
    .replace(/無(?=[いくかけさ])/g, 'な')
    .replace(/有(?=[るりっ])/g, 'あ')
    .replace(/[．.！!…」』♪]/g, '。')
    .replaceAll('?', '？')
    .replaceAll('，', '、')}。`

/** Behind it a sentence begins anew: ねえ、また来た. */
const CALL = /^(?:いいえ|いえ|ええ|ねえ|ねぇ|ほら|あの[さね]|てか|でも|あっ?|えっ?|うん|うわ)、/

/** The end of a question, also of one without marks. */
const ASKS = /(?:[？?][」』 　]*|(?:です|ます|た|の)か(?:ね|な|。)?|(?:です|ます|だ)よね|とか)$/

export type SentenceAhead = {
  /** Where the word's sentence begins in its line. */
  start: number
  /** What the sentence has before the word, be it in the line before. */
  text: string
  /** Whether the word begins it, and a question goes before. */
  isAnswer: boolean
}

/** What stands ahead of a word in its sentence; `text` is that of the line. */
export function sentenceAhead(
  { tokens, earlier = [], begun = '' }: AnalyzedLine,
  word: Word,
  text: string,
): SentenceAhead {
  const said = text.slice(0, word.start).replace(/^(?:.*[。？「『][ 　]*|、)/s, '')
  const start = word.start - said.length
  // 「はい」なんて begins no sentence.
  if (isTagged(word, '助詞') && /^[」』]$/.test(tokens[word.tokenStart - 1]?.surface ?? ''))
    return { start, text: '」', isAnswer: false }
  const ahead = (start === 0 ? begun + said : said).replace(CALL, '')
  const saidBefore = textOf(earlier) + text.slice(0, start).replace(/[「『 　]+$/, '')
  return { start, text: ahead, isAnswer: ahead === '' && ASKS.test(saidBefore) }
}
