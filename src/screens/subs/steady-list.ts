import { type RefObject, useMemo, useRef, useState } from 'react'
import { shareDeep } from '@/core/db/share-deep'
import type { SubsLayout } from '@/feeds/layout/layout'
import { type PageUse, useQuietMoments } from './quiet-moments'
import type { ListRow } from './subs-view'

export const keyOf = (row: ListRow) => (row.type === 'folder' ? row.folder.id : row.source.key)

/**
 * Returns the current rows in a stable order. Each feed with new items changes the real order; it
 * is adopted in quiet moments, and whenever the user rearranges the list.
 */
export function useSteadyList(
  list: readonly ListRow[],
  layout: SubsLayout,
  use: RefObject<PageUse>,
): readonly ListRow[] {
  const [round, setRound] = useState(0)
  useQuietMoments(use, () => setRound(last => last + 1))
  const last = useRef<{ round: number; layout: SubsLayout; rows: readonly ListRow[] }>(undefined)
  return useMemo(() => {
    const rowOf = new Map(list.map(row => [keyOf(row), row]))
    const before = last.current?.rows ?? []
    const isSame = last.current?.round === round && last.current.layout === layout
    const standing = isSame ? before.flatMap(row => rowOf.get(keyOf(row)) ?? []) : []
    // Unchanged rows keep their identity, so that they don't re-render.
    const rows = shareDeep(before, standing.length === list.length ? standing : list)
    last.current = { round, layout, rows }
    return rows
  }, [list, layout, round])
}
