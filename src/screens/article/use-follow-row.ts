import { useEffect, useRef } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { DECK_DOCK } from '@/player/chrome/deck/dock-room'
import { useFootLift } from '@/ui/kit/dock-places'
import { useIsLowWindow } from '@/ui/kit/low-window'
import type { PageScroll, Place } from './page-scroll'
import { isInSight, offsetOfRow } from './row-offset'

/** The article's dock has a counter above its keys. */
const DOCK = DECK_DOCK + 24

/** Scrolls to the current row whenever that isn't all to be seen. */
export function useFollowRow(line: number | undefined, scroll: PageScroll) {
  const row = useRef<View>(null)
  const isOpening = useRef(true)
  const height = useWindowDimensions().height - useFootLift()
  const room = { top: useIsLowWindow() ? 0 : layout.statusTop, bottom: height - DOCK }

  async function keepInSight(isWanted: (place: Place) => boolean) {
    const animated = !isOpening.current
    const place = frozenNow() ? null : await scroll.placeOf(row.current)
    if (!place || !isWanted(place)) return
    const isSeen = [scroll.offset(), scroll.end()].every(y => isInSight(place, y, room))
    if (!isSeen) scroll.to(offsetOfRow(place, room), animated)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another row or window moves the page
  useEffect(() => {
    if (line === undefined) return
    const frame = requestAnimationFrame(() => {
      keepInSight(() => true)
      isOpening.current = false
    })
    return () => cancelAnimationFrame(frame)
  }, [line, height])

  return {
    row,
    /** Its Chinese comes later. Who has scrolled away from the row is left where he is. */
    onRowLayout: () => keepInSight(({ top }) => isInSight({ top, height: 0 }, scroll.end(), room)),
  }
}
