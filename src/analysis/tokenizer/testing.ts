import { readFileSync } from 'node:fs'
import { fixReadings } from '../readings'
import type { Token } from '../tokens'
import { readDictionary } from './dictionary'
import { tokenizeSpacedKana } from './spaced-kana'
import { createTokenizer } from './tokenizer'

// The tokenizer for unit tests and scripts.

export const { tokenize, lexicon } = createTokenizer(
  readDictionary(readFileSync('assets/dict/ipadic.dat')),
)

/** Returns the tokens of a line as the analysis gets them. */
export const tokensOf = (line: string): Token[] =>
  tokenizeSpacedKana(line, text => fixReadings(tokenize(text), lexicon))
