import { useIsFocused } from 'expo-router'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { type Settings, useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import type { ScreenCode } from '@/nav/codes'
import { writtenLine } from '@/translate/dict/lookup'
import { ARTICLE_UI_DEFAULT, type ArticleStart, type ArticleUi, useArticleUi } from './article-ui'
import { useChinese } from './chinese-line'
import { type ArticleOverlay, screenOf } from './codes'
import type { ArticleReader } from './reader'
import type { ArticleActions, ArticleRow, ArticleView } from './types'
import { useReader } from './use-reader'

export type ArticlePageProps = {
  view: ArticleView
  actions: ArticleActions
  /** What the page was opened for. */
  requested: ScreenCode | null
  overlayAtStart: ArticleOverlay | null
  playingAtStart: boolean
  /** The row that the page was opened at, in place of where the user left. */
  lineAtStart?: number
}

export type ArticlePage = ReturnType<typeof useArticlePage>
export type PageActs = ReturnType<typeof createActs>

const set = (patch: Partial<ArticleUi>) => useArticleUi.getState().set(patch)
const setSettings = (patch: Partial<Settings>) => useSettings.getState().set(patch)
const settingsNow = () => useSettings.getState().s

/** What the controls do. The functions stay the same as long as the page. */
const createActs = (reader: ArticleReader) => ({
  start: reader.start,
  pause: reader.pause,
  replay: reader.replay,
  prev: reader.prev,
  next: reader.next,
  seek: reader.seek,
  open: (overlay: ArticleOverlay) => set({ overlay }),
  close: () => set({ overlay: null, word: null, menuLine: null }),
  openMenu: (line: number) => set({ overlay: 'menu', menuLine: line }),
  lookUp: (word: number) => set({ overlay: 'lookup', word }),
  expand: (point: number | null) => set({ expanded: point }),
  explain(line: number) {
    reader.pause()
    set({ overlay: 'explain', explainLine: line, menuLine: null, expanded: 0 })
  },
  toggleStyle() {
    set({ overlay: null, word: null, menuLine: null })
    setSettings({ articleStyle: !settingsNow().articleStyle })
  },
  toggleAutoPause: () => setSettings({ autoPause: !settingsNow().autoPause }),
  toggleRepeat: () => setSettings({ repeat: !settingsNow().repeat }),
  toggleMask: (isMasked: boolean) => setSettings({ articleZh: isMasked ? 'always' : 'masked' }),
  setSettings,
})

/** The state of an article's page, and what can be done on it. */
export function useArticlePage(props: ArticlePageProps) {
  const { view, actions } = props
  const { lines, summaryOnly } = view
  const isScene = useScene()
  const settings = useSettings(({ s }) => s)
  const isPlain = view.subscribed === true && !settings.articleStyle
  const isStudy = !isPlain && !summaryOnly
  const [toast, setToast] = useState<string | null>(null)

  const ui = useOwnUi(props)
  const index = Math.max(0, Math.min(ui.line, lines.length - 1))
  const texts = lines.map(({ cue }) => writtenLine(cue)).join('\n')
  useEffect(() => {
    if (ui.isOwn) set({ texts: texts === '' ? [] : texts.split('\n') })
  }, [ui.isOwn, texts])
  const reader = useReader({
    startsReading: props.playingAtStart && ui.isOwn,
    isSilent: !isStudy,
    onFailed: setToast,
  })
  const [act] = useState(() => createActs(reader))
  const reachEnd = useProgressKept({ view, actions, index, ui, isStudy })

  // Only designed pages wait with the Chinese until a line has been read.
  const zhMode = !isScene && settings.articleZh === 'afterCue' ? 'always' : settings.articleZh
  const explained = ui.overlay === 'explain' ? ui.explainLine : null
  const chineseOf = useChinese(view, {
    mode: zhMode,
    at: explained ?? index,
    isShown: isStudy || explained !== null,
  })

  return {
    view,
    actions,
    ui,
    act,
    code: screenOf({ summaryOnly, overlay: ui.overlay }),
    isScene,
    /** Shown as paragraphs. */
    isPlain,
    /** Shown sentence by sentence, to be read aloud and looked into. */
    isStudy,
    row: lines[index] as ArticleRow | undefined,
    settings,
    zhMode,
    chineseOf,
    reachEnd,
    toast,
    closeToast: () => setToast(null),
  }
}

/**
 * Articles can lie over one another. Each takes the shared state when it is shown, and until then
 * shows what it will begin with.
 */
function useOwnUi(props: ArticlePageProps): ArticleUi & { isOwn: boolean } {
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
  const isFocused = useIsFocused()
  const hasEntered = useRef(false)
  const ownLine = useRef(start.line)
  // biome-ignore lint/correctness/useExhaustiveDependencies: where it starts counts only at the beginning
  useLayoutEffect(() => {
    if (!isFocused) return
    const { key: current, enter } = useArticleUi.getState()
    if (!hasEntered.current) {
      enter(key, start)
      if (lineAtStart !== undefined) set({ line: lineAtStart, pass: 0, revealed: null })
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
  return isOwn ? { ...shared, isOwn } : { ...ARTICLE_UI_DEFAULT, ...start, isOwn }
}

type Keeping = {
  view: ArticleView
  actions: ArticleActions
  index: number
  ui: ArticleUi & { isOwn: boolean }
  isStudy: boolean
}

/**
 * Keeps the current row as the user's place. Shown as paragraphs, an article is done when its end
 * was on the screen; the function tells that it was.
 */
function useProgressKept({ view, actions, index, ui, isStudy }: Keeping): () => void {
  const { key, lines, summaryOnly } = view
  const { progress } = actions
  const begin = lines[index]?.cue.begin ?? 0
  const isLast = isStudy && lines.length > 0 && index === lines.length - 1
  // What is done stays so until the user studies another row.
  const [doneAt, setDoneAt] = useState(view.done ? index : null)
  if (!isStudy && doneAt !== null && doneAt !== index) setDoneAt(index)
  // The only row is no sign that anything was read.
  const isDone = doneAt === index || (isLast && (lines.length > 1 || ui.heard.includes(index)))
  // Who only opens an article as paragraphs has no place in it yet.
  const isKept = ui.isOwn && !summaryOnly && (isStudy || index > 0 || doneAt !== null)
  useEffect(() => {
    if (isKept) progress?.(key, index, begin, isDone)
  }, [progress, key, index, begin, isDone, isKept])

  return () => {
    if (!isStudy && !summaryOnly && lines.length > 0) setDoneAt(index)
  }
}
