import type { Lexicon, Token } from '../../tokens'
import { ADJECTIVES } from './adjectives'
import { ADVERBS } from './adverbs'
import { CAPTIONS } from './captions'
import { CONJUNCTIONS_AND_INTERJECTIONS } from './conjunctions-and-interjections'
import { DIGITS } from './digits'
import { ENDINGS } from './endings'
import { IN_KANA } from './in-kana'
import { JOINTS } from './joints'
import { KANSAI } from './kansai'
import { LEFT_OUT_PARTICLES } from './left-out-particles'
import { LONE_NOUNS } from './lone-nouns'
import { NOUNS } from './nouns'
import { NUMBERS_AND_TIMES } from './numbers-and-times'
import { OTHER_KINDS } from './other-kinds'
import { PARTICLES } from './particles'
import { QUOTES } from './quotes'
import { createFinder, type FindRecut, type Rule } from './recut'
import { SHORT_VERBS } from './short-verbs'
import { TORN_VERBS } from './torn-verbs'
import { TORN_WORDS } from './torn-words'
import { VERB_ENDINGS } from './verb-endings'
import { VERBS } from './verbs'
import { VERBS_BEHIND_PARTICLES } from './verbs-behind-particles'

// IPADIC was made from newspapers. In speech, the tokenizer often puts word boundaries in the wrong
// place.

/**
 * A new row goes into the file that names what is difficult about it. Of the rows for one word, the
 * first that applies counts, in this order. Rules for any word are tried after them.
 * @internal
 */
export const RULES: readonly Rule[] = [
  ...DIGITS,
  ...CAPTIONS,
  ...QUOTES,
  ...KANSAI,
  ...ENDINGS,
  ...OTHER_KINDS,
  ...VERB_ENDINGS,
  ...LEFT_OUT_PARTICLES,
  ...CONJUNCTIONS_AND_INTERJECTIONS,
  ...PARTICLES,
  ...VERBS,
  ...SHORT_VERBS,
  ...VERBS_BEHIND_PARTICLES,
  ...ADJECTIVES,
  ...NOUNS,
  ...ADVERBS,
  ...NUMBERS_AND_TIMES,
  ...IN_KANA,
  ...TORN_VERBS,
  ...LONE_NOUNS,
  ...JOINTS,
  ...TORN_WORDS,
]

/** @internal */
export const cutBy =
  (findRecut: FindRecut) =>
  (tokens: Token[], lexicon: Lexicon): Token[] => {
    // Copied on the first change, so that each rule sees the corrections made before it.
    let line = tokens
    for (let i = 0; i < line.length; i++) {
      const recut = findRecut(line, i, lexicon)
      if (!recut) continue
      const words = recut.to.filter(word => word !== null)
      if (line === tokens) line = [...tokens]
      line.splice(i, recut.count, ...words)
      i += words.length - 1
    }
    return line
  }

export const spokenCuts = cutBy(createFinder(RULES))
