import type { RecognisedWindow } from './recognise-file'

/** What sherpa-onnx has recognised, token by token. Times are in s. */
export type RecognisedTokens = {
  tokens: readonly string[]
  timestamps: readonly number[]
  /** Empty for some models. */
  durations: readonly number[]
}

/** Longest syllable. What follows it is a pause. */
const LONGEST_SEC = 0.3

/** Converts sherpa-onnx's result. A token that begins a word has a space before it. */
export function windowOf(result: RecognisedTokens, windowSec: number): RecognisedWindow {
  const { tokens, timestamps, durations } = result
  const words = tokens.map((token, i) => {
    const start = timestamps[i] ?? timestamps.at(-1) ?? 0
    const end = Math.min(start + (durations[i] || LONGEST_SEC), timestamps[i + 1] ?? windowSec)
    return { word: token.replace('▁', ' '), start, end: Math.max(start, end) }
  })
  return { words, segments: [], endSec: windowSec }
}
