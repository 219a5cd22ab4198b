import { readFileSync } from 'node:fs'
import { fixReadings } from '../readings'
import type { Token } from '../tokens'
import { readDictionary } from './dictionary'
import { createTokenizer } from './tokenizer'

const { tokenize, lexicon } = createTokenizer(
  readDictionary(readFileSync('assets/dict/ipadic.dat')),
)

/** The tokens of a line as the analysis gets them, for unit tests. */
export const tokensOf = (line: string): Token[] => fixReadings(tokenize(line), lexicon)
