import { useEffect, useState } from 'react'
import { useFrozen } from '@/core/state/frozen'

const AT_ONCE = 20
const PER_FRAME = 30

/** How many rows of a long text to draw now, so that its beginning is there at once. */
export function useShownRows(total: number, listKey: string, start = 0): number {
  const isFrozen = useFrozen()
  const first = Math.max(AT_ONCE, start)
  const [kept, setKept] = useState({ listKey, count: first })
  const count = kept.listKey === listKey ? Math.max(kept.count, first) : first
  const isDone = isFrozen || count >= total
  useEffect(() => {
    if (isDone) return
    const frame = requestAnimationFrame(() => setKept({ listKey, count: count + PER_FRAME }))
    return () => cancelAnimationFrame(frame)
  }, [isDone, listKey, count])
  return isFrozen ? total : Math.min(total, count)
}
