import { parseAss } from './ass'
import type { Cue } from './cue'
import { parseSrt } from './parse-srt'
import { withoutRolling } from './rolling-captions'
import { parseVtt } from './vtt'

/** The lines of a text in whatever format it has. Many are called something else than they are. */
export function parseTimedText(text: string, isCalledVtt: boolean): Cue[] {
  const likely = isCalledVtt || text.startsWith('WEBVTT') ? parseVtt : parseSrt
  for (const parse of [parseAss, likely, parseVtt, parseSrt]) {
    const cues = parse(text)
    if (cues.length > 0) return withoutRolling(cues)
  }
  return []
}
