import { isRecord } from '@/core/is-record'
import { getText } from '@/core/net/get-text'
import { usualCharacters } from '@/core/usual-characters'
import { type Cue, cueList } from '@/transcripts/subtitles/cue'
import { mergeParenRuby } from '@/transcripts/subtitles/paren-ruby'
import { tidyLine } from '@/transcripts/subtitles/srt'
import { listAt, textAt } from './page-data'

/** The lines of a caption track. Rejects when there are none. */
export async function fetchCaptions(url: string): Promise<Cue[]> {
  const { text } = await getText(url)
  // The site refuses some requests with an empty answer.
  const cues = text === '' ? [] : readTimedText(JSON.parse(text))
  if (cues.length === 0) throw new Error('the caption track is empty')
  return cues
}

export function readTimedText(track: unknown): Cue[] {
  const lines = cueList(listAt(track, 'events').flatMap(event => readLine(event) ?? []))
  // What is recognised stays on the screen while the next line comes up below it.
  return lines.map((line, i) => {
    const next = lines[i + 1]
    const isCut = next !== undefined && next.begin > line.begin && next.begin < line.end
    return isCut ? { ...line, end: next.begin } : line
  })
}

function readLine(event: unknown): Omit<Cue, 'index'> | null {
  if (!isRecord(event)) return null
  const { tStartMs: begin, dDurationMs: length } = event
  const written = listAt(event, 'segs').map(part => textAt(part, 'utf8') ?? '')
  // Captions with a look of their own are full of blanks without any width.
  const text = tidyLine(usualCharacters(written.join('')).replaceAll('\u200B', ''))
  if (typeof begin !== 'number' || typeof length !== 'number' || text === '') return null
  return { begin, end: begin + length, ...mergeParenRuby(text, []) }
}
