import { transcriptFormat } from '@/core/db/transcript-link'
import type { Cue } from './cue'
import { parseJson } from './parse-json'
import { parseTimedText } from './parse-timed-text'
import { timestamp } from './timestamps'

type TimedText = Pick<Cue, 'begin' | 'end' | 'text'>

/** Readings and karaoke times don't fit into SRT. */
export const cuesToSrt = (cues: readonly TimedText[]): string =>
  cues
    .map(({ begin, end, text }, i) => {
      return `${i + 1}\n${timestamp(begin, ',')} --> ${timestamp(end, ',')}\n${text}\n`
    })
    .join('\n')

function readLines(text: string, type: string): readonly TimedText[] {
  const format = transcriptFormat(type)
  if (!format) return []
  return format === 'json' ? parseJson(text) : parseTimedText(text, format === 'vtt')
}

/**
 * A feed's transcript as SRT, or null when it holds no line. Throws for JSON that is broken or
 * no transcript.
 */
export function transcriptToSrt(text: string, type: string): string | null {
  const cues = readLines(text, type)
    .map(cue => ({ ...cue, text: tidyLine(cue.text) }))
    .filter(cue => cue.text !== '')
  return cues.length > 0 ? cuesToSrt(cues.map(withLength)) : null
}

/** Where only the beginnings are told, a line lasts until the next one. */
const withLength = (cue: TimedText, i: number, all: readonly TimedText[]): TimedText =>
  cue.end > cue.begin ? cue : { ...cue, end: all[i + 1]?.begin ?? cue.end }

const CJK = String.raw`[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}ー、。！？「」『』（）・…]`
const SPACE_IN_CJK = new RegExp(`(?<=${CJK})\\s+(?=${CJK})`, 'gu')

/** The text on one line, without the spaces that Japanese and Chinese don't write. */
export const tidyLine = (text: string): string =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join(' ')
    .replace(SPACE_IN_CJK, '')
