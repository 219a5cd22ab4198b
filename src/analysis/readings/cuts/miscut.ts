import type { Lexicon, Token } from '../../tokens'
import { isOneOf, type RecutRule, readWord } from './recut'

// Rows of what the tokenizer makes of some words, and what they are.

export type Place = {
  /** What stands before and behind. */
  last: Token | undefined
  next: Token | undefined
  /** The first of the words that are cut wrong. */
  first: Token
  lexicon: Lexicon
}

/** Each word of `words` stands with its part of speech and, if need be, its form and dictionary form. */
export type Miscut = readonly [cut: string, words: string, when?: (place: Place) => boolean]

export const isOver = (token: Token | undefined) => !token || token.pos === '記号'

export const isNegated = ({ next }: Place) =>
  next?.lemma === 'ない' || isOneOf('ん ず ねえ せ させ', next)

/** 出しといて is 出しておいて, where 出し is also a noun; 兄といて is "with". */
export const isVerbToo = ({ last, lexicon }: Place) =>
  last !== undefined &&
  (last.surface === '出' || /[ぁ-ん]$/.test(last.surface)) &&
  lexicon(last.surface).some(({ pos, conj }) => pos === '動詞' && conj === '連用形')

export const ruleOf = ([cut, words, when]: Miscut): RecutRule => {
  const surfaces = cut.split(' ')
  const count = surfaces.length
  const isCutSo = (tokens: readonly Token[], i: number) => {
    for (let k = 1; k < count; k++) if (tokens[i + k]?.surface !== surfaces[k]) return false
    return true
  }
  return [
    surfaces[0]!,
    (tokens, i, lexicon) => {
      if (!isCutSo(tokens, i)) return null
      const place = { first: tokens[i]!, last: tokens[i - 1], next: tokens[i + count], lexicon }
      if (when && !when(place)) return null
      const to = words.split(', ').map(word => readWord(lexicon, word))
      return { count, to }
    },
  ]
}
