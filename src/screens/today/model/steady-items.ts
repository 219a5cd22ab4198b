import { useCallback, useRef, useState } from 'react'
import { feedItems } from '@/core/db/accessors/items'
import { useFeedItems } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { useStableValue } from '@/core/db/use-stable-value'
import { type PageUse, useQuietMoments } from '../../subs/quiet-moments'
import type { FeedFilter } from '../today-ui'

export type Reading = PageUse & {
  /** Keys of the cards that were visible since the last layout of the feed. */
  seen: Set<string>
}

/** Maximum number of newest items: of all kinds together, and of the chosen kind. */
const SHOWN = 200

/**
 * Returns the newest items. Later ones would move cards under the user's finger, so they are only
 * added in quiet moments or by `takeNew`.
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

  // Updates the items without changing their order.
  const items = useStableValue([standing, latest], () => {
    const now = new Map(latest.map(item => [item.key, item]))
    return standing.items.map(item => now.get(item.key) ?? item)
  })
  return { items, reading, takeNew }
}

const hasSameKeys = (some: readonly DbItem[], others: readonly DbItem[]) =>
  some.length === others.length && some.every(({ key }, index) => key === others[index]!.key)
