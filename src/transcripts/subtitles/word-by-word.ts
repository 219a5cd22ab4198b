import type { Segment } from '../spoken/line-ends'
import { wordsToCues } from '../spoken/words-to-cues'
import type { Cue } from './cue'

export type TimedText = Pick<Cue, 'begin' | 'end' | 'text'>

export type TimedWord = TimedText & {
  /** Whether the transcript has a blank before it. */
  space?: boolean
}

/** Hardly a word is longer. Japanese, Chinese and Thai lines may have no space either. */
const WORD =
  /^([\p{scx=Han}\p{scx=Hira}\p{scx=Kana}]{1,4}\p{P}*|[^\s\p{scx=Han}\p{scx=Hira}\p{scx=Kana}]{1,12})$/u
/** A list of words to learn leaves more time for each. */
const WORD_MS = 1500
const MOST = 0.8
/** A few short answers are lines. */
const LEAST_WORDS = 20

const isWord = ({ begin, end, text }: TimedText) => end - begin < WORD_MS && WORD.test(text)

const isWordByWord = (parts: readonly TimedText[]) =>
  parts.length >= LEAST_WORDS && parts.filter(isWord).length > parts.length * MOST

/** Stand right behind the word before: closing marks, and scripts without spaces. */
const JOINED =
  /^[,.;:!?…%)\]'’”\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{sc=Thai}\p{sc=Lao}\p{sc=Mymr}]/u
/** Below this share of words with a blank before them, the transcript doesn't write its blanks. */
const LEAST_SPACED = 0.25
const PAUSE_MS = 800

/** Lines of a transcript that comes word by word, or null for one that has its own. */
export function wholeLines(parts: readonly TimedWord[]): TimedText[] | null {
  if (!isWordByWord(parts)) return null
  const tellsSpaces = parts.filter(({ space }) => space).length > parts.length * LEAST_SPACED
  const words = parts.map(({ begin: start, end, text, space }) => {
    return { start, end, text, space: tellsSpaces ? space : !JOINED.test(text) }
  })
  const segment = (text: string) => placesOf(parts, text)
  return wordsToCues(words, [], '', { segment, pauseMs: PAUSE_MS, leadMs: 0 })
}

/** A line may end wherever a word does. */
function placesOf(parts: readonly TimedText[], text: string): Segment[] {
  let from = 0
  return parts.flatMap(({ text: segment }) => {
    const index = text.indexOf(segment, from)
    if (index < 0) return []
    from = index + segment.length
    return { segment, index }
  })
}
