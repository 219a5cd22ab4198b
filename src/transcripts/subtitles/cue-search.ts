import type { Cue } from './cue'

// Places in a list of cues that is ordered by begin. -1 stands for none.

type Span = Pick<Cue, 'begin' | 'end'>

/** The last cue that has begun at the position, whether it is over or not. */
export function lastBegun(cues: readonly Pick<Span, 'begin'>[], positionMs: number): number {
  let low = 0
  let high = cues.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (cues[middle]!.begin <= positionMs) low = middle + 1
    else high = middle
  }
  return low - 1
}

/** The cue that is spoken at the position. Of overlapping ones, only the last to begin counts. */
export function cueAt(cues: readonly Span[], positionMs: number): number {
  const i = lastBegun(cues, positionMs)
  return i >= 0 && positionMs < cues[i]!.end ? i : -1
}

/** The cue before the one that is or was spoken last. */
export const prevCueIndex = (cues: readonly Span[], positionMs: number): number =>
  Math.max(-1, lastBegun(cues, positionMs) - 1)

export function nextCueIndex(cues: readonly Span[], positionMs: number): number {
  const next = lastBegun(cues, positionMs) + 1
  return next < cues.length ? next : -1
}

const ENOUGH_OVERLAP_MS = 200

/** The cue that shares most of a span of time, when it shares enough of it. */
export function overlapCueIndex(cues: readonly Span[], beginMs: number, endMs: number): number {
  let best = -1
  let mostMs = 0
  for (let i = lastBegun(cues, endMs - 1); i >= 0; i--) {
    const { begin, end } = cues[i]!
    const sharedMs = Math.min(endMs, end) - Math.max(beginMs, begin)
    if (sharedMs > mostMs) {
      best = i
      mostMs = sharedMs
    }
  }
  return mostMs >= Math.min(ENOUGH_OVERLAP_MS, (endMs - beginMs) / 2) ? best : -1
}
