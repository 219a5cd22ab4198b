import { createStore } from '@/core/state/create-store'

/** What the study modes of the player show. */
export type StudyState = {
  /** A study flow takes one line through all its steps before the next. */
  flow: { on: boolean; step: number }
  /** A read-aloud step: the plays that are over, and whether it is the user's turn. */
  read: { done: number; resting: boolean }
  /** A toast; `n` tells a repeated text from the one before. */
  notice: { text: string; n: number } | null
}

export const useStudy = createStore<StudyState>('study', () => ({
  flow: { on: false, step: 0 },
  read: { done: 0, resting: false },
  notice: null,
}))

/** Shows a running flow in the designed screens. */
export function seedFlow(step: number): void {
  useStudy.setState({ flow: { on: true, step } })
}
