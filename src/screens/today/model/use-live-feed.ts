import { type RefObject, useEffect, useMemo, useRef, useState } from 'react'
import { useDismissed, useLive } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { subscribedAddresses } from '@/feeds/refresh/feed-address'
import type { FeedFilter, FeedScope } from '../today-ui'
import type { FeedCardView } from './card'
import { keepOrder } from './keep-order'
import { feedSources, itemCards } from './live-feed'
import { mixRec, seededRandom } from './mix-rec'
import { CARD_KIND, recCards } from './recommendations'
import { type Reading, useSteadyItems } from './steady-items'
import { useOffers } from './use-offers'

type Options = {
  scope: FeedScope
  filter: FeedFilter
  /** Of a card. */
  w: number
}

/** Why the feed ends where it does, as far as the user has to know. */
export type FeedLack = 'loading' | 'failed' | 'empty' | null

/** New with each start. Until then, recommendations keep their places. */
const SEED = Math.floor(Math.random() * 2 ** 32)

export function useLiveFeed({ scope, filter, w }: Options) {
  // In a large library the newest items take a while to find. The page is drawn before.
  const isPageDrawn = useIsDrawn()
  const { items, reading, takeNew } = useSteadyItems(isPageDrawn, filter)
  const sources = useLive(['sources', 'browsed_sources'], [], () => feedSources(db))
  const addresses = useLive(['sources', 'browsed_sources'], [], () => subscribedAddresses(db))
  const dismissed = useDismissed()
  const isRec = scope === 'rec'
  const { featured, lost, charts, lack: lackOfOffers, isLoading, isLoaded } = useOffers(isRec)
  const fresh = useMemo(() => {
    if (!isPageDrawn) return []
    const followed = new Set(sources.map(({ key }) => key))
    const theirs = items.filter(({ sourceKey }) => followed.has(sourceKey))
    const own = itemCards({ items: theirs, sources, dismissed, filter, w })
    if (!isRec) return own
    const offers = { featured, charts, addresses, dismissed, filter, w }
    return mixRec(own, recCards(offers), seededRandom(SEED))
  }, [isPageDrawn, items, sources, addresses, dismissed, filter, w, isRec, featured, charts])
  const cards = useKeptOrder(fresh, reading, `${scope} ${filter}`)
  const isEmpty = isPageDrawn && cards.length === 0
  const isComing = isRec && isLoading
  const isAllThere = !isRec || isLoaded
  const isLost = isRec && lost.some(kind => CARD_KIND[kind] === filter)
  const lackOfCards = isComing ? 'loading' : !isAllThere ? null : isLost ? 'failed' : 'empty'
  const lack: FeedLack = lackOfOffers ?? (isEmpty ? lackOfCards : null)
  return { cards, reading, takeNew, hasSubs: sources.length > 0, lack }
}

/** The cards as they stood in the same layout of the same `view`, with the new ones below. */
function useKeptOrder(fresh: readonly FeedCardView[], reading: RefObject<Reading>, view: string) {
  const last = useRef<{ seen: ReadonlySet<string>; view: string; order: string[] }>(undefined)
  return useMemo(() => {
    const { seen } = reading.current
    const isSame = last.current?.seen === seen && last.current.view === view
    const order = keepOrder(isSame ? last.current!.order : [], seen, fresh)
    last.current = { seen, view, order }
    const cardOf = new Map(fresh.map(card => [card.key, card]))
    return order.flatMap(key => cardOf.get(key) ?? [])
  }, [fresh, reading, view])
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
