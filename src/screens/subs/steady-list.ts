import { type RefObject, useMemo, useRef, useState } from 'react'
import { shareDeep } from '@/core/db/share-deep'
import type { SubsLayout } from '@/feeds/layout/layout'
import { type PageUse, useQuietMoments } from './quiet-moments'
import type { ListRow } from './subs-view'

export const keyOf = (row: ListRow) => (row.type === 'folder' ? row.folder.id : row.source.key)

/**
 * The rows as they are, in the order in which they stood. That moves with each feed that brings
 * something new, and is taken over in quiet moments, and when the user arranges anything.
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
    // A row that is what it was isn't drawn again.
    const rows = shareDeep(before, standing.length === list.length ? standing : list)
    last.current = { round, layout, rows }
    return rows
  }, [list, layout, round])
}
