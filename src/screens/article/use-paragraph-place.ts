import { type RefObject, useEffect, useRef, useState } from 'react'
import { type ScrollView, useWindowDimensions, type View } from 'react-native'
import { frozenNow } from '@/core/state/frozen'
import { useArticleUi } from './article-ui'
import type { ArticlePage } from './use-article-page'
import { READING_TOP } from './use-follow-row'

/** A scroll has come to rest after this long. */
const REST_MS = 300

const topOf = (view: View) =>
  new Promise<number>(resolve => view.measureInWindow((_x, top) => resolve(top)))

/**
 * The user's place in an article that is shown as paragraphs; null while it is shown by sentences.
 * The page opens there. Once it is out of sight, the paragraph at the top takes its place.
 */
export function useParagraphPlace(page: ArticlePage | null, scroll: RefObject<ScrollView | null>) {
  const [views] = useState(() => new Map<number, View>())
  const { height } = useWindowDimensions()
  const offset = useRef(0)
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  const seek = page?.act.seek
  const hasLines = page?.row !== undefined

  /** Null when another article lies over this one. */
  const lineNow = () => {
    const { key, line } = useArticleUi.getState()
    return key === page?.view.key ? line : null
  }

  async function paragraphTops() {
    const tops = await Promise.all(
      [...views].map(async ([start, view]) => ({ start, top: await topOf(view) })),
    )
    return tops.sort((a, b) => a.start - b.start)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only where the page opens
  useEffect(() => {
    if (!seek || !hasLines || frozenNow()) return
    const frame = requestAnimationFrame(async () => {
      const line = lineNow() ?? 0
      const place = (await paragraphTops()).findLast(({ start }) => start <= line)
      if (!place || place.start === 0) return
      scroll.current?.scrollTo({
        y: Math.max(0, offset.current + place.top - READING_TOP),
        animated: false,
      })
    })
    return () => cancelAnimationFrame(frame)
  }, [seek, hasLines])
  useEffect(() => () => clearTimeout(rest.current), [])

  return {
    views,
    onScrollY(y: number) {
      offset.current = y
      clearTimeout(rest.current)
      if (!seek) return
      rest.current = setTimeout(async () => {
        const tops = await paragraphTops()
        const line = lineNow()
        // By now the page may show sentences.
        if (tops.length === 0 || line === null) return
        const last = tops.findLast(({ start }) => start <= line)
        const isInSight = last && last.top >= 0 && last.top < height
        const current = tops.findLast(({ top }) => top <= READING_TOP + 1) ?? tops[0]!
        if (!isInSight && current !== last) seek(current.start)
      }, REST_MS)
    },
  }
}
