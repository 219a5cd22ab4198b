import type { ItemStudy } from '@/analysis/item-study'
import type { ItemKey } from '@/core/db/keys'
import { canUseNow } from '@/core/gate/gate'

// Cache of the latest studies, so that a screen has something to show while a study is made again.

const MAX_STUDIES = 12

/** The oldest comes first. */
const studies = new Map<string, ItemStudy>()

/** Studies made while signed out lack the analysis, so the two are kept apart. */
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
