import { type RefObject, useMemo, useRef, useState } from 'react'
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
  const last = useRef<{ round: number; layout: SubsLayout; order: string[] }>(undefined)
  return useMemo(() => {
    const rowOf = new Map(list.map(row => [keyOf(row), row]))
    const { order = [] } = last.current ?? {}
    const isSame = last.current?.round === round && last.current.layout === layout
    if (isSame && order.length === list.length && order.every(key => rowOf.has(key))) {
      return order.map(key => rowOf.get(key)!)
    }
    last.current = { round, layout, order: list.map(keyOf) }
    return list
  }, [list, layout, round])
}
