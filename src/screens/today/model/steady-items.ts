import { useCallback, useRef, useState } from 'react'
import { feedItems } from '@/core/db/accessors/items'
import { useFeedItems } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { useShared } from '@/core/db/use-shared'
import { type PageUse, useQuietMoments } from '../../subs/quiet-moments'

export type Reading = PageUse & {
  /** The keys of the cards that were in view since the feed was last laid out. */
  seen: Set<string>
}

/** So many of the newest items. */
const SHOWN = 200

/**
 * The newest items. Those that come later would move the cards under the user's finger, and are
 * taken over in quiet moments, or with `takeNew`.
 */
export function useSteadyItems(isWanted: boolean) {
  const latest = useFeedItems(isWanted ? SHOWN : 0)
  const reading = useRef<Reading>({ y: 0, isTouched: false, seen: new Set() })
  const [standing, setStanding] = useState(latest)
  if (standing.length === 0 && latest.length > 0) setStanding(latest)
  const takeNew = useCallback(() => {
    const items = feedItems(db, SHOWN)
    setStanding(last => {
      if (hasSameKeys(last, items)) return last
      reading.current.seen = new Set()
      return items
    })
  }, [])
  useQuietMoments(reading, takeNew)

  // With each new item, all others have another place among the latest, but not here.
  const items = useShared([standing, latest], () => {
    const now = new Map(latest.map(item => [item.key, item]))
    return standing.map(item => now.get(item.key) ?? item)
  })
  return { items, reading, takeNew }
}

const hasSameKeys = (some: readonly DbItem[], others: readonly DbItem[]) =>
  some.length === others.length && some.every(({ key }, index) => key === others[index]!.key)
