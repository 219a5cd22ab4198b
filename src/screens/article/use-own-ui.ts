import { useIsFocused, useRoute } from 'expo-router'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { ARTICLE_UI_DEFAULT, type ArticleStart, type ArticleUi, useArticleUi } from './article-ui'
import type { ArticlePageProps } from './types'

export type OwnUi = ArticleUi & { isOwn: boolean }

/**
 * Articles can lie over one another. Each takes the shared state when it is shown, and until then
 * shows what it will begin with.
 */
export function useOwnUi(props: ArticlePageProps): OwnUi {
  const { view, overlayAtStart: overlay, playingAtStart: playing, lineAtStart } = props
  const { key } = view
  const [start] = useState<ArticleStart>(() => {
    const line = lineAtStart ?? view.startLine
    return {
      line,
      playing,
      overlay,
      menuLine: overlay === 'menu' ? line : null,
      explainLine: overlay === 'explain' ? line : null,
    }
  })
  const { key: page } = useRoute()
  const [reloaded] = useState(() => keptOverReload<Partial<ArticleUi>>(page))
  const isFocused = useIsFocused()
  const hasEntered = useRef(false)
  const ownLine = useRef(start.line)
  // biome-ignore lint/correctness/useExhaustiveDependencies: where it starts counts only at the beginning
  useLayoutEffect(() => {
    if (!isFocused) return
    const { key: current, enter, set } = useArticleUi.getState()
    if (!hasEntered.current) {
      enter(key, start)
      if (lineAtStart !== undefined) set({ line: lineAtStart, pass: 0, revealed: null })
      if (reloaded) set(reloaded)
    } else if (current !== key) {
      enter(key, {
        line: ownLine.current,
        playing: false,
        overlay: null,
        menuLine: null,
        explainLine: null,
      })
    }
    hasEntered.current = true
  }, [isFocused, key])

  const shared = useArticleUi()
  const isOwn = shared.key === key
  useEffect(() => {
    if (isOwn) ownLine.current = shared.line
  })
  const own = isOwn ? shared : { ...ARTICLE_UI_DEFAULT, ...start }
  useKeepOverReload(page, sheetOf(own))
  return { ...own, isOwn }
}

/** What lies over the text and would have to be found again. */
function sheetOf({ overlay, line, word, explainLine }: ArticleUi): Partial<ArticleUi> | null {
  if (overlay === 'lookup') return { overlay, line, word }
  return overlay === 'explain' ? { overlay, explainLine } : null
}
