import type { LineKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

type SavedUi = {
  type: 'all' | 'word' | 'point'
  /** Whether all new lines are shown, not just the first few. */
  moreFresh: boolean
  /** The row to which the open menu or question belongs. */
  line: LineKey | null
  word: string | null
}

/** What the user has chosen in the saved tab. */
export const useSavedUi = createUserStore<SavedUi>('savedUi', () => ({
  type: 'all',
  moreFresh: false,
  line: null,
  word: null,
}))
