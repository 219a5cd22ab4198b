import type { RecognitionAnswer } from '@/platform/speech-recognition/types'
import type { Span } from '@/transcripts/spoken/line-ends'
import type { TimedWord } from '@/transcripts/spoken/spoken-text'

// Drops hallucinations: over silence and music, models invent typical sign-offs, repeat themselves
// or echo the prompt.

type Segment = NonNullable<RecognitionAnswer['segments']>[number]

const INVENTED =
  /ご視聴ありがとうございました|ご清聴ありがとうございました|チャンネル登録|字幕提供|字幕制作|请不吝点赞|字幕志愿者|\.org\s?社[区區群]提供/

const MIN_ECHO = 10
const REJECT_MARGIN_MS = 50
/** Maximum text between two words, such as punctuation or a number written differently. */
const MAX_SKIPPED = 20

const ms = (seconds = 0) => Math.round(seconds * 1000)
const textOf = ({ text = '' }: Segment) => text.trim()

function isRealSpeech(segment: Segment, prompt: string): boolean {
  const { no_speech_prob = 0, avg_logprob = 0, compression_ratio = 0 } = segment
  const text = textOf(segment)
  return !(
    text === '' ||
    (no_speech_prob > 0.6 && avg_logprob < -1) ||
    compression_ratio > 2.4 ||
    INVENTED.test(text) ||
    (text.length >= MIN_ECHO && prompt.includes(text))
  )
}

/**
 * Returns when there is speech, including hallucinations. `offsetMs` is the chunk's start in the
 * recording.
 */
export const speechOf = ({ segments }: RecognitionAnswer, offsetMs = 0): Span[] =>
  (segments ?? [])
    .filter(segment => textOf(segment) !== '')
    .map(({ start, end = start }) => [offsetMs + ms(start), offsetMs + ms(end)])

/** Returns what was really said, by word or else by segment. */
export function wordsOf(answer: RecognitionAnswer, offsetMs = 0, prompt = ''): TimedWord[] {
  const segments = answer.segments ?? []
  const real = segments.filter(segment => isRealSpeech(segment, prompt))
  const invented = segments.filter(segment => !real.includes(segment))
  const isInvented = (start: number, end: number) =>
    invented.some(
      segment =>
        end >= ms(segment.start) - REJECT_MARGIN_MS && start <= ms(segment.end) + REJECT_MARGIN_MS,
    )

  const timed = (text: string, start = 0, end = start, space?: boolean): TimedWord => ({
    text,
    start: offsetMs + ms(start),
    end: offsetMs + ms(Math.max(start, end)),
    space,
  })

  const spaceBefore = spaceFinder(segments.map(({ text = '' }) => text).join(''))
  const words = (answer.words ?? []).flatMap(({ word = '', start = 0, end = start }) => {
    const space = spaceBefore(word.trim())
    if (!word.trim() || isInvented(ms(start), ms(end))) return []
    return [timed(space === undefined ? word : word.trim(), start, end, space)]
  })
  if (words.length > 0) return words
  return real.map((segment, i) => {
    const space = i > 0 && /^\s/.test(segment.text ?? '') ? true : undefined
    return timed(textOf(segment), segment.start, segment.end, space)
  })
}

/**
 * Returns a function that says for each word in turn whether the text has a space before it;
 * undefined if the word isn't found.
 */
function spaceFinder(text: string): (word: string) => boolean | undefined {
  let at = 0
  return word => {
    const skipped = text.slice(at, at + MAX_SKIPPED + word.length).indexOf(word)
    if (word === '' || skipped < 0) return undefined
    const start = at + skipped
    at = start + word.length
    return start === 0 ? undefined : /\s/.test(text[start - 1]!)
  }
}
