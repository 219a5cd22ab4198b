import { enteredCues, lastBegunCue, msToNextCue } from './cue-clock'
import type { CueTime } from './types'

/** Tracks which line is being spoken, and calls `onLine` with each one that begins. */
export function createLineTrack(onLine: (index: number) => void) {
  let cues: readonly CueTime[] = []
  /** The last reported line, -1 before the first; null if the next update must report it again. */
  let cue: number | null = -1

  function enter(index: number) {
    cue = index
    onLine(index)
  }

  /** Reports the line at the position, but none of those skipped by the seek. */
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
    /** Returns the line at the position, or the first one if none has begun. */
    lineAt: (positionMs: number): CueTime | undefined =>
      cues[Math.max(0, cue ?? lastBegunCue(cues, positionMs))],

    /** Takes the lines of a new item, none of which has been spoken yet. */
    begin(table: readonly CueTime[]) {
      cues = table
      cue = -1
    },
    /** Takes other lines for the item that is playing. */
    replace(table: readonly CueTime[]) {
      cues = table
      cue = null
    },
    reportAgain() {
      cue = null
    },

    arriveAt,
    /**
     * Reports each line reached by playback. `hasMoved` is false if the position can't have changed
     * by playing.
     */
    follow(positionMs: number, hasMoved: boolean) {
      if (cue === null) arriveAt(positionMs)
      else if (hasMoved) for (const index of enteredCues(cues, cue, positionMs)) enter(index)
    },
  }
}
