import { parseAss } from './ass'
import { type Cue, cueList } from './cue'
import { parseSrt } from './parse-srt'
import { withoutRolling } from './rolling-captions'
import { parseVtt } from './vtt'
import { wholeLines } from './word-by-word'

/** The lines of a text in whatever format it has. Many are called something else than they are. */
export function parseTimedText(text: string, isCalledVtt: boolean): Cue[] {
  const likely = isCalledVtt || text.startsWith('WEBVTT') ? parseVtt : parseSrt
  for (const parse of [parseAss, likely, parseVtt, parseSrt]) {
    const cues = parse(text)
    if (cues.length > 0) {
      const lines = wholeLines(cues)?.map(line => ({ ...line, ruby: [] }))
      return lines ? cueList(lines) : withoutRolling(cues)
    }
  }
  return []
}
