import { useEffect, useRef } from 'react'
import { type ScrollView, useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { DECK_DOCK } from '@/player/chrome/deck/dock-room'

/** Where a row comes to stand, from the top of the screen. */
export const READING_TOP = 140

/** Scrolls to the current row whenever that lies off the screen. */
export function useFollowRow(line: number | undefined) {
  const scroll = useRef<ScrollView>(null)
  const row = useRef<View>(null)
  const offset = useRef(0)
  const isOpening = useRef(true)
  const { height } = useWindowDimensions()

  useEffect(() => {
    if (line === undefined || frozenNow()) return
    const frame = requestAnimationFrame(() => {
      const animated = !isOpening.current
      isOpening.current = false
      row.current?.measureInWindow((_x, top, _width, rowHeight) => {
        const isVisible = top >= layout.statusTop && top + rowHeight <= height - DECK_DOCK
        if (isVisible || rowHeight === 0) return
        scroll.current?.scrollTo({ y: Math.max(0, offset.current + top - READING_TOP), animated })
      })
    })
    return () => cancelAnimationFrame(frame)
  }, [line, height])

  return {
    row,
    scrolling: {
      scrollHandle: scroll,
      onScrollY: (y: number) => {
        offset.current = y
      },
    },
  }
}
