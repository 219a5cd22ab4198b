import { type RefObject, useEffect, useRef, useState } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { DECK_DOCK } from '@/player/chrome/deck/dock-room'
import { useFootLift } from '@/ui/kit/dock-places'
import type { PageScroll } from './page-scroll'
import { READING_TOP } from './row-offset'
import type { ArticlePage } from './use-article-page'

/** Whoever only looks ahead or back is gone by then. */
const READ_MS = 8000

/** They tell where rows stand on the page, each by the row below it; the last one is the end. */
export type RowMarks = Map<number, View>

/**
 * Follows those who read an article's sentences without having them spoken: they scroll, and the
 * current row stays behind.
 */
export function useSilentPlace(
  { view, isStudy, ui, readTo, reachEnd }: ArticlePage,
  scroll: PageScroll,
  currentRow: RefObject<View | null>,
) {
  const height = useWindowDimensions().height - useFootLift()
  const [marks] = useState((): RowMarks => new Map())
  const reading = useRef<{ from: number; timer: ReturnType<typeof setTimeout> }>(undefined)
  const isSilent = isStudy && ui.isOwn && !ui.playing
  useEffect(() => () => clearTimeout(reading.current?.timer), [])

  async function note() {
    reading.current = undefined
    const y = scroll.offset()
    const end = await scroll.placeOf(marks.get(view.lines.length) ?? null)
    if (end && end.top <= y + height - DECK_DOCK) return reachEnd()
    const current = await scroll.placeOf(currentRow.current)
    if (current && current.top >= y && current.top < y + height) return readTo(null)
    const rows = [...marks].map(async ([row, mark]) => {
      const place = await scroll.placeOf(mark)
      return place && place.top <= y + READING_TOP ? row : 0
    })
    readTo(Math.max(0, ...(await Promise.all(rows))))
  }

  return {
    marks,
    onScroll() {
      const from = scroll.offset()
      // Who reads scrolls on again and again, a little each time.
      if (isSilent && reading.current && Math.abs(from - reading.current.from) < height) return
      clearTimeout(reading.current?.timer)
      reading.current = isSilent ? { from, timer: setTimeout(note, READ_MS) } : undefined
    },
  }
}
