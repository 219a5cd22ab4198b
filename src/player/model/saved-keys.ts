import { useMemo } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { type ItemKey, type LineKey, lineKey } from '@/core/db/keys'
import { useSavedLineKeys } from '@/core/db/live-queries'
import { isDemoId } from '@/core/state/demo-ids'
import { refOf } from '@/transcripts/standard-time'

/** Of all lines that the user has saved. */
export function useSavedKeys(): ReadonlySet<LineKey> {
  const keys = useSavedLineKeys()
  return useMemo(() => new Set(keys), [keys])
}

const keyOf = (itemKey: ItemKey, cue: StudyCue): LineKey =>
  lineKey(itemKey, { startMs: refOf(cue) })

export const isLineSaved = (saved: ReadonlySet<LineKey>, itemKey: ItemKey, cue: StudyCue) =>
  saved.has(keyOf(itemKey, cue))

/** What the share card of a line is opened with. Those of the demo world go by its number. */
export const cardLineOf = (itemKey: ItemKey, cue: StudyCue): string =>
  isDemoId(itemKey) ? `${itemKey}:${cue.index}` : keyOf(itemKey, cue)
