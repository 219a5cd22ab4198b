import { enteredCues, lastBegunCue, msToNextCue } from './cue-clock'
import type { CueTime } from './types'

/** Knows which line is being spoken, and tells of each that begins. */
export function createLineTrack(tell: (index: number) => void) {
  let cues: readonly CueTime[] = []
  /** The line last told of, -1 before the first; null when the next look must tell of it anew. */
  let cue: number | null = -1

  function enter(index: number) {
    cue = index
    tell(index)
  }

  /** Whoever jumps to a place passes no lines on the way. */
  function arriveAt(positionMs: number) {
    const index = lastBegunCue(cues, positionMs)
    if (index === cue) return
    if (index >= 0) enter(index)
    else cue = index
  }

  return {
    current: () => cue ?? -1,
    endMs: () => cues.at(-1)?.end ?? 0,
    msToNext: (positionMs: number, rate: number) => msToNextCue(cues, cue ?? -1, positionMs, rate),
    at: (index: number): CueTime | undefined => cues[index],
    /** The line at the position, or the first one before it has begun. */
    lineAt: (positionMs: number): CueTime | undefined =>
      cues[Math.max(0, cue ?? lastBegunCue(cues, positionMs))],

    /** Nothing has been spoken of these lines yet. */
    begin(table: readonly CueTime[]) {
      cues = table
      cue = -1
    },
    /** Other lines for what is being heard. */
    replace(table: readonly CueTime[]) {
      cues = table
      cue = null
    },
    tellAnew() {
      cue = null
    },

    arriveAt,
    /** The sound stands there, and got there by itself if it `hasMoved`. */
    follow(positionMs: number, hasMoved: boolean) {
      if (cue === null) arriveAt(positionMs)
      else if (hasMoved) for (const index of enteredCues(cues, cue, positionMs)) enter(index)
    },
  }
}
