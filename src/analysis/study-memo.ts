import type { ItemStudy } from '@/analysis/item-study'
import type { ItemKey } from '@/core/db/keys'
import { canUseNow } from '@/core/gate/gate'

// The latest studies, so that a screen has something to show while a study is made anew.

const MAX_STUDIES = 12

/** The longest known comes first. */
const studies = new Map<string, ItemStudy>()

/** What was made without the account lacks the analysis, so the two are kept apart. */
const memoKey = (itemKey: ItemKey) => `${canUseNow() ? 1 : 0}|${itemKey}`

export function rememberStudy(itemKey: ItemKey, study: ItemStudy): void {
  const key = memoKey(itemKey)
  studies.delete(key)
  studies.set(key, study)
  for (const oldest of studies.keys()) {
    if (studies.size <= MAX_STUDIES) return
    studies.delete(oldest)
  }
}

export const peekStudy = (itemKey: ItemKey): ItemStudy | undefined => studies.get(memoKey(itemKey))
