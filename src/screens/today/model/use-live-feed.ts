import { useEffect, useMemo, useState } from 'react'
import { useDismissed, useFeedItems, useSubscribedSources } from '@/core/db/live-queries'
import type { FeedFilter, FeedScope } from '../today-ui'
import type { FeedCardView } from './card'
import { itemCards } from './live-feed'
import { mixRec, seededRandom } from './mix-rec'
import { recCards } from './recommendations'
import { useOffers } from './use-offers'

type Options = {
  scope: FeedScope
  filter: FeedFilter
  subscribed: readonly string[]
  /** Of a card. */
  w: number
}

/** So many of the newest items. */
const SHOWN = 200

/** New with each start. Until then, recommendations keep their places. */
const SEED = Math.floor(Math.random() * 2 ** 32)

type LiveFeed = { cards: readonly FeedCardView[]; hasSubs: boolean }

export function useLiveFeed({ scope, filter, subscribed, w }: Options): LiveFeed {
  // In a large library the newest items take a while to find. The page is drawn before.
  const isPageDrawn = useIsDrawn()
  const items = useFeedItems(isPageDrawn ? SHOWN : 0)
  const sources = useSubscribedSources()
  const dismissed = useDismissed()
  const isRec = scope === 'rec'
  const { featured, charts } = useOffers(isRec)
  const cards = useMemo(() => {
    if (!isPageDrawn) return []
    const own = itemCards({ items, sources, dismissed, filter, w })
    if (!isRec) return own
    const offers = { featured, charts, sources, dismissed, subscribed, filter, w }
    return mixRec(own, recCards(offers), seededRandom(SEED))
  }, [isPageDrawn, items, sources, dismissed, filter, w, isRec, featured, charts, subscribed])
  return { cards, hasSubs: sources.length > 0 }
}

/** Whether what the first draw gave is on the screen. */
function useIsDrawn(): boolean {
  const [isDrawn, setIsDrawn] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => setIsDrawn(true), 0)
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [])
  return isDrawn
}
