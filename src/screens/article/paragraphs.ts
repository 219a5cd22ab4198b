import { writtenLine } from '@/translate/dict/lookup'
import type { ArticleView } from './types'

const CJK = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]/u

/** Puts sentences together as they are written: only some scripts part them with a space. */
export function joinSentences(sentences: readonly string[]): string {
  return sentences.reduce((text, next) => {
    if (text === '') return next
    const isTight = CJK.test([...text].at(-1) ?? '') || CJK.test([...next][0] ?? '')
    return isTight ? text + next : `${text} ${next}`
  }, '')
}

export type Paragraph = {
  /** How many sentences stand before it. */
  start: number
  text: string
}

/** Without knowing its paragraphs, a text has one for each sentence. */
export function paragraphsOf({ lines, paras }: Pick<ArticleView, 'lines' | 'paras'>): Paragraph[] {
  const starts = paras?.length ? paras : lines.map(({ index }) => index)
  return starts
    .map((start, i) => ({
      start,
      text: joinSentences(lines.slice(start, starts[i + 1]).map(({ cue }) => writtenLine(cue))),
    }))
    .filter(({ text }) => text !== '')
}
