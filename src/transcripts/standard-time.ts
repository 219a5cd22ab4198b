import type { Cue } from '@/transcripts/subtitles/cue'

// A place in an episode is kept in standard time, that of the audio its transcript was made from,
// because the copy on the device can be replaced by one that runs differently.

type TimedCue = Pick<Cue, 'begin' | 'ref'>

export const refOf = (cue: TimedCue): number => cue.ref ?? cue.begin

const beginOf = (cue: TimedCue) => cue.begin

export const toStandardMs = (cues: readonly TimedCue[], localMs: number): number =>
  convert(cues, localMs, beginOf, refOf)

export const fromStandardMs = (cues: readonly TimedCue[], standardMs: number): number =>
  convert(cues, standardMs, refOf, beginOf)

/** Both timelines are known at the cues' begins only; in between they run at the same speed. */
function convert(
  cues: readonly TimedCue[],
  ms: number,
  from: (cue: TimedCue) => number,
  to: (cue: TimedCue) => number,
): number {
  if (cues.every(cue => refOf(cue) === cue.begin)) return ms
  const next = cues.findIndex(cue => from(cue) > ms)
  const anchor = next < 0 ? cues.at(-1)! : cues[Math.max(0, next - 1)]!
  const place = ms - from(anchor) + to(anchor)
  // An advertisement that one copy lacks would else lead past what is said after it.
  const limit = next < 0 ? place : to(cues[next]!)
  return Math.max(0, Math.round(Math.min(place, limit)))
}

/** The place in the list of the cue that begins nearest to this standard time, or -1. */
export function indexByRef(
  cues: readonly TimedCue[],
  standardMs: number,
  toleranceMs = 50,
): number {
  const distances = cues.map(cue => Math.abs(refOf(cue) - standardMs))
  const nearest = distances.reduce((least, ms) => Math.min(least, ms), toleranceMs)
  return distances.indexOf(nearest)
}

/** Other captions begin the same line so much sooner or later. */
const SAME_LINE_MS = 500

/**
 * The place of the cue that is spoken at this standard time, or -1. Since a line was saved, the item
 * may have got another transcript, which cuts its lines elsewhere.
 */
export function indexSpokenAt(cues: readonly TimedCue[], standardMs: number): number {
  const same = indexByRef(cues, standardMs, SAME_LINE_MS)
  return same >= 0 ? same : cues.findLastIndex(cue => refOf(cue) <= standardMs)
}
