import { type Copying, reaches } from './copying'
import type { FilePlayerStatus } from './file-player'
import type { CopyPart, Failed, FetchCopy, Waiting } from './types'

/** A stream in which players only guess where a place lies, as far as is known. */
export type Uneven = {
  fetchCopy: FetchCopy
  durationMs?: number
  copying: Copying | null
  /** The unfinished copy that is heard instead of the stream. */
  played: CopyPart | null
}

/** Silent until the copy of an uneven stream reaches the place. */
export type AwaitingCopy = {
  state: 'awaitingCopy'
  ms: number
  /** Whether playback continues there. */
  playing: boolean
  /** Whether the deck still holds the stream, which may turn out to be even. */
  hasStream: boolean
}

/** A place that was asked for and isn't reached yet. */
export type Target =
  | { state: 'seeking'; ms: number }
  | AwaitingCopy
  /** The file broke off. It continues there once it is loaded again. */
  | { state: 'broken'; ms: number }
  /** The file that broke off is being loaded again. */
  | { state: 'reopening'; ms: number; playing: boolean }

export type SoundStatus = {
  /** During a seek the place that it leads to. */
  positionMs: number
  isSeeking: boolean
  /** Missing while nobody knows it. */
  durationMs?: number
  /** Players may only guess the length. */
  isUneven: boolean
  playing: boolean
  waiting?: Waiting
  ended: boolean
  failed: Failed
}

/** The target for whose sake the deck is silent; only that knows whether playback continues. */
export const silentTarget = (target: Target | null) =>
  target && 'playing' in target ? target : null

/** Whether the heard deck could only guess where the place lies. */
export function needsCopy(uneven: Uneven | null, ms: number): boolean {
  if (!uneven || ms === 0) return false
  return !uneven.played || !reaches(uneven.played, ms)
}

export function soundStatus(
  deck: FilePlayerStatus,
  target: Target | null,
  uneven: Uneven | null,
): SoundStatus {
  const { playing } = silentTarget(target) ?? deck
  const isFetching = target?.state === 'reopening' || deck.waiting
  const waiting = target?.state === 'awaitingCopy' ? 'copy' : isFetching ? 'stream' : undefined
  return {
    positionMs: target?.ms ?? deck.positionMs,
    isSeeking: target !== null,
    durationMs: uneven?.played ? uneven.durationMs : deck.durationMs,
    isUneven: uneven !== null,
    playing,
    ...(playing && waiting && { waiting }),
    ended: deck.ended && !uneven?.played && !target,
    // A copy may have taken over from the broken stream, but not at the place that was asked for.
    failed: target?.state !== 'reopening' && (deck.failed || target?.state === 'broken'),
  }
}
