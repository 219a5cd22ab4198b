import { transcriptFormat } from '@/core/db/transcript-link'
import { withChineseBeside } from './bilingual'
import { type Cue, cueList } from './cue'
import { parseJson } from './parse-json'
import { parseTimedText } from './parse-timed-text'
import { joinSimultaneous } from './simultaneous'
import { timestamp } from './timestamps'

type TimedText = Pick<Cue, 'begin' | 'end' | 'text' | 'zh'>

/** Readings and karaoke times don't fit into SRT. A Chinese line stands below its own. */
export const cuesToSrt = (cues: readonly TimedText[]): string =>
  cues
    .map(({ begin, end, text, zh }, i) => {
      const lines = zh ? `${text}\n${zh}` : text
      return `${i + 1}\n${timestamp(begin, ',')} --> ${timestamp(end, ',')}\n${lines}\n`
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
  const read = readLines(text, type).filter(line => line.text.trim() !== '')
  const lines = joinSimultaneous(cueList(read.map(line => ({ ...line, ruby: [] })))).map(withLength)
  const cues = withChineseBeside(lines).map(({ zh, ...cue }) => ({
    ...cue,
    text: tidyLine(cue.text),
    ...(zh && { zh: tidyLine(zh) }),
  }))
  return cues.length > 0 ? cuesToSrt(cues) : null
}

/** Where only the beginnings are told, a line lasts until the next one. */
const withLength = (cue: Cue, i: number, all: readonly Cue[]): Cue =>
  cue.end > cue.begin ? cue : { ...cue, end: all[i + 1]?.begin ?? cue.end }

const CJK = String.raw`[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}ー、。！？「」『』（）・…]`
const SPACE_IN_CJK = new RegExp(`(?<=${CJK})\\s+(?=${CJK}|\\d)|(?<=\\d)\\s+(?=${CJK})`, 'gu')

/** The text on one line, without the spaces that Japanese and Chinese don't write. */
export const tidyLine = (text: string): string =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join(' ')
    .replace(SPACE_IN_CJK, '')
