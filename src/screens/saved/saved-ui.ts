import type { LineKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

type SavedUi = {
  type: 'all' | 'word' | 'point'
  /** All new lines are shown, not only the first. */
  moreFresh: boolean
  /** What the menu or the question on screen is about. */
  line: LineKey | null
  word: string | null
}

/** What the user has chosen in the books of the saved tab. */
export const useSavedUi = createUserStore<SavedUi>('savedUi', () => ({
  type: 'all',
  moreFresh: false,
  line: null,
  word: null,
}))
