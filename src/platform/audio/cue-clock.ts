import type { CueTime } from './types'

// Players cut positions to whole ms or give them in binary seconds, so one that was sent to a
// cue's begin may stand a little before it.
const ROUNDING_MS = 1

/** The last cue that begins at or before the position; -1 before the first. */
export function lastBegunCue(cues: readonly CueTime[], positionMs: number): number {
  let low = 0
  let high = cues.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (cues[middle]!.begin <= positionMs + ROUNDING_MS) low = middle + 1
    else high = middle
  }
  return low - 1
}

/**
 * The cues that playback entered since it was in `current`, in order. There are several when
 * the system let no timer run for a while.
 */
export function enteredCues(
  cues: readonly CueTime[],
  current: number,
  positionMs: number,
): number[] {
  const entered: number[] = []
  for (let index = current + 1; index <= lastBegunCue(cues, positionMs); index++)
    entered.push(index)
  return entered
}

/** Real time in ms until playback enters the cue after `current`; Infinity after the last. */
export function msToNextCue(
  cues: readonly CueTime[],
  current: number,
  positionMs: number,
  rate: number,
): number {
  const next = cues[current + 1]
  return next ? Math.max(0, next.begin - positionMs) / rate : Number.POSITIVE_INFINITY
}
