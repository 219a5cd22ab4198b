import type { ItemKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

/** Saved is the line of a point, or the point itself as a word. */
export type QuickMark = 'known' | 'saved' | 'word' | 'skipped'

/** How far the open review has come. Points go by their keys, lines by their indexes. */
export type QuickRoundState = {
  /** The item that is reviewed. */
  key: ItemKey
  /** Which points come first; null for their own order. */
  order: readonly string[] | null
  /** A second run, which has no points but those. */
  isAgain?: true
  /** Among the points of this run; their number once done. */
  index: number
  done: boolean
  /** A point without a mark is still to do. */
  marks: Readonly<Record<string, QuickMark>>
  /** The line that the user chose for a point, instead of its first. */
  chips: Readonly<Record<string, number>>
  /** The line that was saved for a point. */
  savedNo: Readonly<Record<string, number>>
  elapsedSec: number | null
}

type QuickUi = {
  round: QuickRoundState | null
  /** Points saved as words in the designed screens, by item and point. */
  words: Readonly<Record<string, true>>
  /** Moves on by itself after the second pass. */
  auto: boolean
  /** Hides the Chinese line. */
  mask: boolean
  playing: boolean
  pass: 1 | 2
}

export type QuickUiState = QuickUi & {
  setRound(round: QuickRoundState | null): void
  toggleWord(key: string): void
  flip(name: 'auto' | 'mask'): void
  setPlay(playing: boolean, pass: 1 | 2): void
}

export const useQuickUi = createUserStore<QuickUiState>('quickUi', set => ({
  round: null,
  words: {},
  auto: false,
  mask: false,
  playing: true,
  pass: 1,
  setRound: round => set({ round }),
  toggleWord: key =>
    set(({ words }) => {
      const { [key]: isThere, ...others } = words
      return { words: isThere ? others : { ...words, [key]: true } }
    }),
  flip: name => set(state => ({ [name]: !state[name] })),
  setPlay: (playing, pass) => set({ playing, pass }),
}))
