import { isRecord } from '@/core/is-record'
import { type TimedText, wholeLines } from './word-by-word'

/** The transcript format of podcast feeds. Throws for JSON that is broken or no transcript. */
export function parseJson(text: string): TimedText[] {
  const transcript: unknown = JSON.parse(text)
  const segments = isRecord(transcript) ? (transcript.segments ?? []) : []
  if (!Array.isArray(segments)) throw new Error('The transcript has no list of segments')
  const parts = segments.filter(isRecord).flatMap(({ startTime, endTime, body }) => {
    if (typeof startTime !== 'number' || typeof body !== 'string') return []
    const end = typeof endTime === 'number' ? endTime : startTime
    return { begin: startTime * 1000, end: end * 1000, text: body.trim() }
  })
  return wholeLines(parts) ?? parts
}
