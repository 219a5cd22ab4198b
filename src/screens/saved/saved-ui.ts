import type { SpeechCat } from '@/analysis/rules/speech-cats'
import type { LineKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

type SavedUi = {
  /** Of the lines that were looked at since they were saved. */
  cat: 'all' | SpeechCat
  type: 'all' | 'word' | 'point'
  /** All new lines are shown, not only the first. */
  moreFresh: boolean
  /** What the menu or the question on screen is about. */
  line: LineKey | null
  word: string | null
}

/** What the user has chosen in the books of the saved tab. */
export const useSavedUi = createUserStore<SavedUi>('savedUi', () => ({
  cat: 'all',
  type: 'all',
  moreFresh: false,
  line: null,
  word: null,
}))
