import { useEffect, useRef } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { DECK_DOCK } from '@/player/chrome/deck/dock-insets'
import { useExtraBottomInset } from '@/ui/kit/dock-places'
import { useIsShortWindow } from '@/ui/kit/short-window'
import type { PageScroll, ScrollPosition } from './page-scroll'
import { isInView, offsetOfRow } from './row-offset'

/** The article's dock has a counter above its buttons. */
const DOCK_HEIGHT = DECK_DOCK + 24

/** Scrolls to the current row whenever it isn't fully visible. */
export function useFollowRow(line: number | undefined, scroll: PageScroll) {
  const row = useRef<View>(null)
  /** The row that the page scrolled to last. */
  const followed = useRef<number>(undefined)
  const window = useWindowDimensions()
  const height = window.height - useExtraBottomInset()
  const visibleArea = {
    top: useIsShortWindow() ? 0 : layout.statusTop,
    bottom: height - DOCK_HEIGHT,
  }

  async function keepInView(isWanted: (position: ScrollPosition) => boolean) {
    const animated = followed.current !== undefined
    const position = frozenNow() ? null : await scroll.measure(row.current)
    if (!position || !isWanted(position)) return
    const isVisible = [scroll.offset(), scroll.end()].every(y => isInView(position, y, visibleArea))
    if (!isVisible) scroll.to(offsetOfRow(position, visibleArea), animated)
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
      const wasInView = (distance: number) => distance >= 0 && distance < reach
      keepInView(({ top }) => isNew || wasInView(top - scroll.end()))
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
    onRowLayout: () =>
      keepInView(({ top }) => isInView({ top, height: 0 }, scroll.end(), visibleArea)),
  }
}
