import { hasKanji } from '@/analysis/tokens'
import type { CueRuby } from '@/transcripts/subtitles/cue'

// Books for learners and for children give the readings of their words, and so do old novels where
// nobody could guess them. Until a text is cut into sentences they stand in it, between the
// characters that Unicode has for notes over a text.

const INLINE = /\uFFF9([^\uFFF9-\uFFFB]*)\uFFFA([^\uFFF9-\uFFFB]*)\uFFFB/g
const STRAY = /[\uFFF9-\uFFFB]/g

const KANA = /^(?=.*[ぁ-ゖァ-ヺ])[ぁ-ゖァ-ヺー・ゝゞヽヾ]+$/

/** What else stands over words stresses or translates them. */
export const withReading = (word: string, reading: string): string =>
  hasKanji(word) && KANA.test(reading) ? `\uFFF9${word}\uFFFA${reading}\uFFFB` : word

export const withoutReadings = (text: string): string =>
  text.includes('\uFFF9') ? text.replace(INLINE, '$1') : text

export function splitReadings(text: string): { text: string; ruby: CueRuby[] } {
  const ruby: CueRuby[] = []
  let plain = ''
  let read = 0
  for (const { 0: inline, 1: word = '', 2: reading = '', index } of text.matchAll(INLINE)) {
    plain += text.slice(read, index).replace(STRAY, '')
    ruby.push({ start: plain.length, end: plain.length + word.length, reading })
    plain += word
    read = index + inline.length
  }
  return { text: plain + text.slice(read).replace(STRAY, ''), ruby }
}
