import { isRecord } from '@/core/is-record'
import { type TimedPart, type TimedText, wholeLines } from './word-by-word'

/**
 * Parses the JSON transcript format of podcast feeds. Throws if the JSON is invalid or isn't a
 * transcript.
 */
export function parseTranscriptJson(text: string): TimedText[] {
  const transcript: unknown = JSON.parse(text)
  const segments = isRecord(transcript) ? (transcript.segments ?? []) : []
  if (!Array.isArray(segments)) throw new Error('The transcript has no list of segments')
  const parts: TimedPart[] = []
  // The spaces between words can be segments too.
  let space = false
  for (const { startTime, endTime, body } of segments.filter(isRecord)) {
    if (typeof startTime !== 'number' || typeof body !== 'string') continue
    const text = body.trim()
    const end = typeof endTime === 'number' ? endTime : startTime
    space ||= /^\s/.test(body)
    if (text !== '') parts.push({ begin: startTime * 1000, end: end * 1000, text, space })
    space = text === '' || /\s$/.test(body)
  }
  return wholeLines(parts) ?? parts
}
