import { type Cue, cueList } from '@/transcripts/subtitles/cue'
import { type DecodedText, decodeText, type Encoding } from '@/transcripts/subtitles/decode-text'
import { parseTimedText } from '@/transcripts/subtitles/parse-timed-text'
import { endingOf } from './naming/file-kind'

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

/** The lines of a subtitle file; without an encoding, in the likeliest. */
export function parseSubtitles(
  bytes: Uint8Array,
  fileName: string,
  encoding?: Encoding,
): DecodedText & { cues: Cue[] } {
  const decoded = decodeText(bytes, encoding)
  const cues = joinSimultaneous(parseTimedText(decoded.text, endingOf(fileName) === 'vtt'))
  return { ...decoded, cues }
}
