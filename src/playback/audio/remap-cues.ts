import type { Cue } from '@/transcripts/subtitles/cue'
import type { TimeMap, TimeSegment } from './align-frames'

/** A cue that its stretch holds less of than this, and less than half, is not in the copy. */
const LEAST_MS = 300

/**
 * The cues as the local copy speaks them, in the same order and with the same numbers. Those
 * that it lacks are left out.
 */
export function remapCues(cues: readonly Cue[], map: TimeMap): Cue[] {
  return cues.flatMap(cue => {
    const { segment, overlapMs } = segmentOf(cue, map)
    if (!segment || (overlapMs < LEAST_MS && overlapMs * 2 < cue.end - cue.begin)) return []
    const { refMs, localMs, ms } = segment
    const offsetMs = localMs - refMs
    return [moved(cue, time => Math.min(Math.max(time, refMs), refMs + ms) + offsetMs)]
  })
}

/**
 * The same for the beginning of a copy whose rest is not known yet: later cues are expected to
 * go on as the last known stretch does. Null when nothing of the beginning is shared.
 */
export function remapPartial(cues: readonly Cue[], map: TimeMap): Cue[] | null {
  const last = map.at(-1)
  if (!last) return null
  const knownMs = last.refMs + last.ms
  const offsetMs = Math.round(last.localMs - last.refMs)
  return cues.flatMap(cue =>
    cue.end > knownMs ? [moved(cue, time => time + offsetMs)] : remapCues([cue], map),
  )
}

/** The stretch that holds most of the cue. */
function segmentOf(cue: Cue, map: TimeMap) {
  let segment: TimeSegment | null = null
  let overlapMs = Number.NEGATIVE_INFINITY
  for (const candidate of map) {
    const { refMs, ms } = candidate
    const sharedMs = Math.min(cue.end, refMs + ms) - Math.max(cue.begin, refMs)
    if (sharedMs <= overlapMs) continue
    segment = candidate
    overlapMs = sharedMs
  }
  return { segment, overlapMs }
}

const moved = (cue: Cue, move: (ms: number) => number): Cue => ({
  ...cue,
  begin: Math.round(move(cue.begin)),
  end: Math.round(move(cue.end)),
  ...(cue.times && { times: cue.times.map(time => Math.round(move(time))) }),
  ref: cue.ref ?? cue.begin,
})
