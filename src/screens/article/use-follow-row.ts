import { useEffect, useRef } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { DECK_DOCK } from '@/player/chrome/deck/dock-insets'
import { useExtraBottomInset } from '@/ui/kit/dock-places'
import { useIsLowWindow } from '@/ui/kit/low-window'
import type { PageScroll, ScrollPosition } from './page-scroll'
import { isInSight, offsetOfRow } from './row-offset'

/** The article's dock has a counter above its buttons. */
const DOCK = DECK_DOCK + 24

/** Scrolls to the current row whenever it isn't fully visible. */
export function useFollowRow(line: number | undefined, scroll: PageScroll) {
  const row = useRef<View>(null)
  /** The row that the page scrolled to last. */
  const followed = useRef<number>(undefined)
  const window = useWindowDimensions()
  const height = window.height - useExtraBottomInset()
  const room = { top: useIsLowWindow() ? 0 : layout.statusTop, bottom: height - DOCK }

  async function keepInSight(isWanted: (place: ScrollPosition) => boolean) {
    const animated = followed.current !== undefined
    const place = frozenNow() ? null : await scroll.placeOf(row.current)
    if (!place || !isWanted(place)) return
    const isSeen = [scroll.offset(), scroll.end()].every(y => isInSight(place, y, room))
    if (!isSeen) scroll.to(offsetOfRow(place, room), animated)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another row or window moves the page
  useEffect(() => {
    if (line === undefined) {
      followed.current = undefined
      return
    }
    const frame = requestAnimationFrame(() => {
      const isNew = line !== followed.current
      // After a rotation, a row that was in view is at most the long side of the window further
      // down. A row above the window is one that the user has scrolled past.
      const reach = Math.max(window.width, window.height)
      const wasInSight = (way: number) => way >= 0 && way < reach
      keepInSight(({ top }) => isNew || wasInSight(top - scroll.end()))
      followed.current = line
    })
    return () => cancelAnimationFrame(frame)
  }, [line, height])

  return {
    row,
    /**
     * The row grows when its translation arrives. Users who have scrolled away from it stay where
     * they are.
     */
    onRowLayout: () => keepInSight(({ top }) => isInSight({ top, height: 0 }, scroll.end(), room)),
  }
}
