// The app's one Japanese tokenizer, loaded when it is first needed.

import type { Lexicon, Token } from '../tokens'
import { readDictionary } from './dictionary'
import { tokenizeSpacedKana } from './spaced-kana'
import { createTokenizer, type Tokenizer } from './tokenizer'

export type TokenizerOptions = {
  readFile: () => Promise<Uint8Array<ArrayBuffer>>
  /** Corrects the readings of a line, which the dictionary gives without regard to the context. */
  fixReadings: (tokens: Token[], lexicon: Lexicon) => Token[]
}

let options: TokenizerOptions | null = null
let tokenizerPromise: Promise<Tokenizer> | null = null
let loadingCount = 0

/** Sets the tokenizer up. Must be called before any other function of this module. */
export function configureTokenizer(newOptions: TokenizerOptions) {
  options = newOptions
  releaseTokenizer()
}

function configured(): TokenizerOptions {
  if (!options) throw new Error('the tokenizer is not configured')
  return options
}

async function load(): Promise<Tokenizer> {
  loadingCount++
  try {
    return createTokenizer(readDictionary(await configured().readFile()))
  } catch (error) {
    console.warn('[Tavolin] 分词词典加载失败：', error)
    throw new Error('分词词典加载失败：ipadic.dat', { cause: error })
  } finally {
    loadingCount--
  }
}

export function loadTokenizer(): Promise<Tokenizer> {
  if (tokenizerPromise) return tokenizerPromise
  const attempt = load()
  // Cleared before callers get the error, so that the next call tries again.
  attempt.catch(() => {
    if (tokenizerPromise === attempt) tokenizerPromise = null
  })
  tokenizerPromise = attempt
  return attempt
}

export const isTokenizerLoading = () => loadingCount > 0

/** Frees the dictionary's memory. Callers that wait for a load still get its tokenizer. */
export function releaseTokenizer() {
  tokenizerPromise = null
}

/**
 * Returns the tokens of each line with corrected readings, and how long that took. It does all
 * lines in one go, so split long work into slices.
 */
export async function tokenizeLines(
  lines: readonly string[],
): Promise<{ tokens: Token[][]; ms: number }> {
  const start = performance.now()
  const { tokenize, lexicon } = await loadTokenizer()
  const { fixReadings } = configured()
  const tokenizeAndFix = (text: string) => fixReadings(tokenize(text), lexicon)
  const tokens = lines.map(line => tokenizeSpacedKana(line, tokenizeAndFix))
  return { tokens, ms: Math.round(performance.now() - start) }
}
