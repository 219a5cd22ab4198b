import { isRecord } from '@/core/is-record'
import { getText } from '@/core/net/get-text'
import { normalizeCharacters } from '@/core/normalize-characters'
import { type Cue, cueList } from '@/transcripts/subtitles/cue'
import { mergeParenRuby } from '@/transcripts/subtitles/paren-ruby'
import { tidyLine } from '@/transcripts/subtitles/srt'
import { listAt, textAt } from './page-data'

/** Downloads the lines of a caption track. Rejects if there are none. */
export async function fetchCaptions(url: string): Promise<Cue[]> {
  const { text } = await getText(url)
  // YouTube refuses some requests with an empty response.
  const cues = text === '' ? [] : readTimedText(JSON.parse(text))
  if (cues.length === 0) throw new Error('the caption track is empty')
  return cues
}

export function readTimedText(track: unknown): Cue[] {
  const lines = cueList(listAt(track, 'events').flatMap(event => readLine(event) ?? []))
  // Automatic captions overlap, because a line stays visible while the next one appears below it.
  return lines.map((line, i) => {
    const next = lines[i + 1]
    const isCut = next !== undefined && next.begin > line.begin && next.begin < line.end
    return isCut ? { ...line, end: next.begin } : line
  })
}

function readLine(event: unknown): Omit<Cue, 'index'> | null {
  if (!isRecord(event)) return null
  const { tStartMs: begin, dDurationMs: length } = event
  const parts = listAt(event, 'segs').map(part => textAt(part, 'utf8') ?? '')
  // Styled captions are full of zero-width spaces.
  const text = tidyLine(normalizeCharacters(parts.join('')).replaceAll('\u200B', ''))
  if (typeof begin !== 'number' || typeof length !== 'number' || text === '') return null
  return { begin, end: begin + length, ...mergeParenRuby(text, []) }
}
