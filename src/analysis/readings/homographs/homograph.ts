import { isTagged, type Token } from '../../tokens'

// What the lists beside this are made of.

export type Place = {
  token: Token
  /** The tokens around it, and how they are written: "" where there is none. */
  last: Token | undefined
  next: Token | undefined
  lastText: string
  nextText: string
  secondLast: Token | undefined
  thirdLast: Token | undefined
  secondNext: Token | undefined
  thirdNext: Token | undefined
}

export type Homograph = {
  surface: string
  /** The readings that `to` takes the place of. */
  from: readonly string[]
  to: string
  /** Where the word is another one by that. */
  lemma?: string
  when: (place: Place) => boolean
}

export const wordsOf = (text: string): readonly string[] => text.split(' ')

export const isPredicate = (token: Token | undefined) =>
  isTagged(token, '動詞') || isTagged(token, '形容詞') || isTagged(token, '助動詞')

/** 若い者, 食べる物, 次の者: behind what describes it, and not part of a compound. */
export const isDescribed = ({ last }: Place) =>
  isPredicate(last) || isTagged(last, '連体詞') || isTagged(last, '助詞-連体化')
