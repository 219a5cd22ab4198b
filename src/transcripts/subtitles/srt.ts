import { transcriptFormat } from '@/core/db/transcript-link'
import type { Cue } from './cue'
import { parseJson } from './parse-json'
import { parseSrt } from './parse-srt'
import { withoutRolling } from './rolling-captions'
import { timestamp } from './timestamps'
import { parseVtt } from './vtt'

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
  if (format === 'json') return parseJson(text)
  // Some feeds call WebVTT something else.
  const isVtt = format === 'vtt' || text.startsWith('WEBVTT')
  return withoutRolling(isVtt ? parseVtt(text) : parseSrt(text))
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
