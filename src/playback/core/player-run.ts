import { createStore } from '@/core/state/create-store'

/** How the player stands in the line that it plays. */
export type PlayerRun = {
  /** Which play of the line it is, from 1; 0 while lines aren't repeated. */
  pass: number
  /** The place of the word that is being spoken, or null while nobody follows it. */
  word: number | null
  /** The item and the line whose Chinese line was reached. */
  heard: string | null
}

export const usePlayerRun = createStore<PlayerRun>('playerRun', () => ({
  pass: 0,
  word: null,
  heard: null,
}))
