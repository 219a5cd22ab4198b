import { useCallback, useRef, useState } from 'react'
import { feedItems } from '@/core/db/accessors/items'
import { useFeedItems } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { useShared } from '@/core/db/use-shared'
import { type PageUse, useQuietMoments } from '../../subs/quiet-moments'
import type { FeedFilter } from '../today-ui'

export type Reading = PageUse & {
  /** The keys of the cards that were in view since the feed was last laid out. */
  seen: Set<string>
}

/** So many of the newest items, and of the newest that the filter lets through. */
const SHOWN = 200

/**
 * The newest items. Those that come later would move the cards under the user's finger, and are
 * taken over in quiet moments, or with `takeNew`.
 */
export function useSteadyItems(isWanted: boolean, filter: FeedFilter) {
  const latest = useFeedItems(isWanted ? SHOWN : 0, filter)
  const reading = useRef<Reading>({ y: 0, isTouched: false, seen: new Set() })
  const [standing, setStanding] = useState({ items: latest, filter })
  const isFirst = standing.items.length === 0 && latest.length > 0
  if (isFirst || standing.filter !== filter) setStanding({ items: latest, filter })
  const takeNew = useCallback(() => {
    const items = feedItems(db, SHOWN, filter)
    setStanding(last => {
      if (hasSameKeys(last.items, items)) return last
      reading.current.seen = new Set()
      return { items, filter }
    })
  }, [filter])
  useQuietMoments(reading, takeNew)

  // With each new item, all others have another place among the latest, but not here.
  const items = useShared([standing, latest], () => {
    const now = new Map(latest.map(item => [item.key, item]))
    return standing.items.map(item => now.get(item.key) ?? item)
  })
  return { items, reading, takeNew }
}

const hasSameKeys = (some: readonly DbItem[], others: readonly DbItem[]) =>
  some.length === others.length && some.every(({ key }, index) => key === others[index]!.key)
