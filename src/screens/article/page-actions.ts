import { type Settings, useSettings } from '@/core/settings/settings'
import { type ArticleUi, useArticleUi } from './article-ui'
import type { ArticleOverlay } from './codes'
import type { ArticleReader } from './reader'

export type ArticlePageActions = ReturnType<typeof createPageActions>

const set = (patch: Partial<ArticleUi>) => useArticleUi.getState().set(patch)
const setSettings = (patch: Partial<Settings>) => useSettings.getState().set(patch)
const settingsNow = () => useSettings.getState().s

/**
 * Creates the actions of the page's controls. They keep their identity as long as the page lives.
 */
export const createPageActions = (reader: ArticleReader) => ({
  start: reader.start,
  pause: reader.pause,
  replay: reader.replay,
  prev: reader.prev,
  next: reader.next,
  seek: reader.seek,
  open: (overlay: ArticleOverlay) => set({ overlay }),
  close: () => set({ overlay: null, word: null, menuLine: null }),
  openMenu: (line: number) => set({ overlay: 'menu', menuLine: line }),
  /** Looks up a word of the current row. Pauses, so that the row stays current. */
  lookUp(word: number) {
    reader.pause()
    set({ overlay: 'lookup', word })
  },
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
