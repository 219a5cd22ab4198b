import type { HeardWindow } from './hear-file'

/** What the recognition library heard, piece by piece. Times are in s. */
export type HeardTokens = {
  tokens: readonly string[]
  timestamps: readonly number[]
  /** Not all models tell it. */
  durations: readonly number[]
}

/** No syllable takes longer, so what follows is a pause. */
const LONGEST_SEC = 0.3

/** A piece of a text that begins a word has a blank before it. */
export function windowOf(heard: HeardTokens, windowSec: number): HeardWindow {
  const { tokens, timestamps, durations } = heard
  const words = tokens.map((token, i) => {
    const start = timestamps[i] ?? timestamps.at(-1) ?? 0
    const end = Math.min(start + (durations[i] || LONGEST_SEC), timestamps[i + 1] ?? windowSec)
    return { word: token.replace('▁', ' '), start, end: Math.max(start, end) }
  })
  return { words, segments: [], heardSec: windowSec }
}
