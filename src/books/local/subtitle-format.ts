import { parseAss } from '@/transcripts/subtitles/ass'
import { type Cue, cueList } from '@/transcripts/subtitles/cue'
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

/** Where two people speak at once, each can have a cue. The player shows only one at a time. */
function joinSimultaneous(cues: readonly Cue[]): Cue[] {
  const joined: Cue[] = []
  for (const cue of cues) {
    const last = joined.at(-1)
    const isWithLast = last?.begin === cue.begin && last.end === cue.end
    joined.push(isWithLast ? join(joined.pop()!, cue) : cue)
  }
  return cueList(joined)
}

function join(first: Cue, second: Cue): Cue {
  const shift = first.text.length + 1
  const ruby = second.ruby.map(({ start, end, reading }) => ({
    start: start + shift,
    end: end + shift,
    reading,
  }))
  return {
    ...first,
    text: `${first.text}\n${second.text}`,
    ruby: [...first.ruby, ...ruby],
    times: undefined,
  }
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
  const cues = joinSimultaneous(withoutRolling(parse(decoded.text, fileName)))
  return { ...decoded, cues }
}
