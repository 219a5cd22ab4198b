import { useMemo } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { type ItemKey, type LineKey, lineKey } from '@/core/db/keys'
import { useSavedLines } from '@/core/db/live-queries'
import { refOf } from '@/playback/audio/standard-time'

/** Of all lines that the user has saved. */
export function useSavedKeys(): ReadonlySet<LineKey> {
  const lines = useSavedLines()
  return useMemo(() => new Set(lines.map(({ key }) => key)), [lines])
}

export const isLineSaved = (saved: ReadonlySet<LineKey>, itemKey: ItemKey, cue: StudyCue) =>
  saved.has(lineKey(itemKey, { startMs: refOf(cue) }))
