import { parseAss } from '@/transcripts/subtitles/ass'
import type { Cue } from '@/transcripts/subtitles/cue'
import { type DecodedText, decodeText, type Encoding } from '@/transcripts/subtitles/decode-text'
import { parseSrt } from '@/transcripts/subtitles/parse-srt'
import { withoutRolling } from '@/transcripts/subtitles/rolling-captions'
import { parseVtt } from '@/transcripts/subtitles/vtt'
import { endingOf } from './naming/file-kind'

type Parse = (text: string) => Cue[]

function parserOf(fileName: string): Parse {
  const ending = endingOf(fileName)
  if (ending === 'vtt') return parseVtt
  return ending === 'ass' || ending === 'ssa' ? parseAss : parseSrt
}

/** Many files bear the ending of another format. */
function parse(text: string, fileName: string): Cue[] {
  const parsers: Parse[] = [parserOf(fileName), parseAss, parseVtt, parseSrt]
  for (const parser of parsers) {
    const cues = parser(text)
    if (cues.length > 0) return cues
  }
  return []
}

/** The lines of a subtitle file; without an encoding, in the likeliest. */
export function parseSubtitles(
  bytes: Uint8Array,
  fileName: string,
  encoding?: Encoding,
): DecodedText & { cues: Cue[] } {
  const decoded = decodeText(bytes, encoding)
  return { ...decoded, cues: withoutRolling(parse(decoded.text, fileName)) }
}
