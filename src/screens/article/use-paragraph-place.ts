import { useEffect, useRef, useState } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { useArticleUi } from './article-ui'
import type { PageScroll } from './page-scroll'
import { READING_TOP } from './row-offset'
import type { ArticlePage } from './use-article-page'

/** A scroll has come to rest after this long. */
const REST_MS = 300

/**
 * The user's place in an article that is shown as paragraphs; null while it is shown by sentences.
 * The page opens there. Once it is out of sight, the paragraph at the top takes its place.
 */
export function useParagraphPlace(page: ArticlePage | null, scroll: PageScroll) {
  const [views] = useState(() => new Map<number, View>())
  const { width, height } = useWindowDimensions()
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** The paragraph at the top, and how much of it is above. */
  const seen = useRef<{ start: number; share: number }>(null)
  const isUserScrolling = useRef(false)
  const seek = page?.act.seek
  const hasLines = page?.row !== undefined
  const textSize = page?.settings.jpStep

  /** Null when another article lies over this one. */
  const lineNow = () => {
    const { owner, line } = useArticleUi.getState()
    return owner === page?.ui.owner ? line : null
  }

  async function paragraphPlaces() {
    const places = await Promise.all(
      [...views].map(async ([start, view]) => {
        const place = await scroll.placeOf(view)
        return place ? [{ start, ...place }] : []
      }),
    )
    return places.flat().sort((a, b) => a.start - b.start)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only where the page opens
  useEffect(() => {
    if (!seek || !hasLines || frozenNow()) return
    const frame = requestAnimationFrame(async () => {
      const line = lineNow() ?? 0
      const place = (await paragraphPlaces()).findLast(({ start }) => start <= line)
      if (!place || place.start === 0) return
      seen.current = { start: place.start, share: 0 }
      scroll.to(place.top - READING_TOP, false)
    })
    return () => cancelAnimationFrame(frame)
  }, [seek, hasLines])

  async function backToSeen() {
    if (!seen.current) return
    const { start, share } = seen.current
    const place = await scroll.placeOf(views.get(start) ?? null)
    if (place) scroll.to(place.top + share * place.height - READING_TOP, false)
  }

  // The list only guesses by how much a long paragraph gets higher or lower.
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the lines of the text break by
  useEffect(() => {
    const frame = requestAnimationFrame(backToSeen)
    return () => cancelAnimationFrame(frame)
  }, [textSize, width])
  useEffect(() => () => clearTimeout(rest.current), [])

  return {
    views,
    /** A picture above has come, and is higher or lower than its room. */
    onTextLayout() {
      if (!isUserScrolling.current) void backToSeen()
    },
    onScroll(isByUser: boolean) {
      clearTimeout(rest.current)
      if (!seek) return
      if (isByUser) isUserScrolling.current = true
      rest.current = setTimeout(async () => {
        isUserScrolling.current = false
        const places = await paragraphPlaces()
        const line = lineNow()
        // By now the page may show sentences.
        if (places.length === 0 || line === null) return
        const last = places.findLast(({ start }) => start <= line)
        const y = scroll.offset()
        const isInSight = last && last.top >= y && last.top < y + height
        const readingTop = y + READING_TOP
        const current = places.findLast(({ top }) => top <= readingTop + 1) ?? places[0]!
        seen.current = {
          start: current.start,
          share: (readingTop - current.top) / current.height,
        }
        if (!isInSight && current !== last) seek(current.start)
      }, REST_MS)
    },
  }
}
