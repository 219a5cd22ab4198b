import { isRecord } from '@/core/is-record'
import type { Segment } from '../spoken/line-ends'
import { wordsToCues } from '../spoken/words-to-cues'
import type { Cue } from './cue'

type TimedText = Pick<Cue, 'begin' | 'end' | 'text'>

/** The transcript format of podcast feeds. Throws for JSON that is broken or no transcript. */
export function parseJson(text: string): TimedText[] {
  const transcript: unknown = JSON.parse(text)
  const segments = isRecord(transcript) ? (transcript.segments ?? []) : []
  if (!Array.isArray(segments)) throw new Error('The transcript has no list of segments')
  const parts = segments.filter(isRecord).flatMap(({ startTime, endTime, body }) => {
    if (typeof startTime !== 'number' || typeof body !== 'string') return []
    const end = typeof endTime === 'number' ? endTime : startTime
    return { begin: startTime * 1000, end: end * 1000, text: body.trim() }
  })
  return isWordByWord(parts) ? linesOf(parts) : parts
}

/** Hardly a word is longer. Japanese, Chinese and Thai lines may have no space either. */
const WORD =
  /^([\p{scx=Han}\p{scx=Hira}\p{scx=Kana}]{1,4}\p{P}*|[^\s\p{scx=Han}\p{scx=Hira}\p{scx=Kana}]{1,12})$/u
const MOST = 0.8
/** A few short answers are lines. */
const LEAST_WORDS = 20

const isWordByWord = (parts: readonly TimedText[]) =>
  parts.length >= LEAST_WORDS &&
  parts.filter(({ text }) => WORD.test(text)).length > parts.length * MOST

/** Stand right behind the word before: closing marks, and scripts without spaces. */
const JOINED =
  /^[,.;:!?…%)\]'’”\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{sc=Thai}\p{sc=Lao}\p{sc=Mymr}]/u
const PAUSE_MS = 800

function linesOf(parts: readonly TimedText[]): TimedText[] {
  const words = parts.map(({ begin: start, end, text }) => {
    return { start, end, text, space: !JOINED.test(text) }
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
