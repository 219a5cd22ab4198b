import { createUserStore } from '@/core/state/create-store'
import type { ShadowPhase } from '@/study/shadow/rules'
import type { Take } from '@/study/shadow/take'
import type { TypedLine } from '@/study/typing/typed-line'

/** A line being typed: with its words in sight, or by ear. */
export type DrillMode = 'practice' | 'dictation'

export type Drill = TypedLine & {
  /** Mode, item and line. */
  key: string
  mode: DrillMode
  /** By ear: the next unit, for a moment. */
  peek: string | null
  /** How often the user asked for the line again. */
  replays: number
  /** "revealed" when the user gave up. */
  state: 'live' | 'passed' | 'revealed'
  /** Whether the answer shows the line as it is written. */
  kanji: boolean
}

/** The user hears a line, says it, and hears both again. */
export type ShadowRound = {
  /** Item and line. */
  key: string
  phase: ShadowPhase
  /** The comparisons made on this line. */
  pass: number
  /** The kept recordings, the oldest first. */
  takes: readonly Take[]
  /** When they were read, in ms since the epoch: their days are told from here. */
  today: number
  playing: ShadowPlaying | null
}

/** How loud it has been, from 0 to 1 at each step of the meter, and how long it is. */
export type RecordingSoFar = { levels: readonly number[]; ms: number }

/** What is heard, since when (ms since the epoch) and how long it is. */
export type ShadowPlaying =
  | { kind: 'original'; at: number; ms: number }
  | { kind: 'take'; key: string; at: number; ms: number }

/** What the study modes of the player show. */
export type StudyState = {
  /** A study flow takes one line through all its steps before the next. */
  flow: { on: boolean; step: number }
  /** The index of that line. */
  flowLine: number | null
  /** A read-aloud step: the plays that are over, and whether it is the user's turn. */
  read: { done: number; resting: boolean }
  drill: Drill | null
  shadow: ShadowRound | null
  /** Apart from its round, for it changes all the time. */
  recording: RecordingSoFar
  /** A toast; `n` tells a repeated text from the one before. */
  notice: { text: string; n: number } | null
}

export const FLOW_OFF = { on: false, step: 0 }
export const UNREAD = { done: 0, resting: false }
export const NOTHING_RECORDED: RecordingSoFar = { levels: [], ms: 0 }

export const useStudy = createUserStore<StudyState>('study', () => ({
  flow: FLOW_OFF,
  flowLine: null,
  read: UNREAD,
  drill: null,
  shadow: null,
  recording: NOTHING_RECORDED,
  notice: null,
}))

export const study = () => useStudy.getState()
export const setStudy = (patch: Partial<StudyState>): void => useStudy.setState(patch)

/** Tells the user something, in a toast. */
export function flash(text: string): void {
  setStudy({ notice: { text, n: (study().notice?.n ?? 0) + 1 } })
}

export const clearNotice = (): void => setStudy({ notice: null })

/** Shows a running flow in the designed screens. */
export const seedFlow = (step: number): void => setStudy({ flow: { on: true, step } })
