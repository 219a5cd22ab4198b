import { hasKanji } from '@/analysis/tokens'
import { countMatches } from '@/core/count-matches'
import type { CueRuby, RubyText } from '@/transcripts/subtitles/cue'
import { readLastWord } from '@/transcripts/subtitles/paren-ruby'

// Books for learners and for children give the readings of their words, and so do old novels for
// words whose reading can't be guessed. Until a text is split into sentences, the readings are
// inline, between Unicode's interlinear annotation characters.

const INLINE = /\uFFF9([^\uFFF9-\uFFFB]*)\uFFFA([^\uFFF9-\uFFFB]*)\uFFFB/g
const STRAY = /[\uFFF9-\uFFFB]/g
/**
 * Invisible characters that allow or prevent a line break. No dictionary knows a word that contains
 * one.
 */
const BREAK_HINTS = /[\u00AD\u200B\u2060\uFEFF]/g

/** Marks a reading that was typed after its word. */
const TYPED = '('

export const writeReading = ({ reading, typed }: CueRuby): string =>
  typed ? TYPED + reading : reading

export const readReading = (start: number, end: number, written: string): CueRuby =>
  written.startsWith(TYPED)
    ? { start, end, reading: written.slice(TYPED.length), typed: true }
    : { start, end, reading: written }

const KANA = /^(?=.*[ぁ-ゖァ-ヺ])[ぁ-ゖァ-ヺー・ゝゞヽヾ]+$/

/** Adds a reading to its word. Other ruby text, which stresses or translates words, is dropped. */
export const withReading = (word: string, reading: string): string =>
  hasKanji(word) && KANA.test(reading) ? `\uFFF9${word}\uFFFA${reading}\uFFFB` : word

const KANJI = /[一-\u9fff々]+/g
/** "今日（きょう）", "食べ物[たべもの]", "20日【はつか】". */
const IN_BRACKETS =
  /(?<![一-\u9fff々\d０-９])([おご]?[\d０-９]*[一-\u9fff々][一-\u9fff々\d０-９ぁ-ゖ]{0,15})[(（[［【《]([ぁ-ゖー]{1,20})[)）\]］】》]/g

/**
 * Marks the readings that were typed after the words of a text. If only a few words have something
 * in brackets, that can be anything: "大根（すりおろし）".
 */
export function markTypedReadings(lines: readonly string[]): readonly string[] {
  const count = (wanted: RegExp) => lines.reduce((sum, line) => sum + countMatches(line, wanted), 0)
  return count(IN_BRACKETS) * 4 > count(KANJI) ? lines.map(markTyped) : lines
}

const markTyped = (line: string): string =>
  line.replace(IN_BRACKETS, (whole, words: string, reading: string) => {
    const ruby = readLastWord(words, reading)
    if (!ruby) return whole
    let end = 0
    const marked = ruby.map(word => {
      const before = words.slice(end, word.start)
      end = word.end
      const marked = withReading(words.slice(word.start, end), word.reading)
      return before + marked.replace('\uFFFA', `\uFFFA${TYPED}`)
    })
    return marked.join('') + words.slice(end)
  })

export const withoutReadings = (text: string): string =>
  text.includes('\uFFF9') ? text.replace(INLINE, '$1') : text

export function splitReadings(written: string): RubyText {
  const text = written.replace(BREAK_HINTS, '')
  const ruby: CueRuby[] = []
  let plain = ''
  let inlineEnd = 0
  for (const { 0: inline, 1: word = '', 2: reading = '', index } of text.matchAll(INLINE)) {
    plain += text.slice(inlineEnd, index).replace(STRAY, '')
    ruby.push(readReading(plain.length, plain.length + word.length, reading))
    plain += word
    inlineEnd = index + inline.length
  }
  return { text: plain + text.slice(inlineEnd).replace(STRAY, ''), ruby }
}
