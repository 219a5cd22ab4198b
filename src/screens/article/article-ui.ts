import type { StudyLang } from '@/core/lang/packs'
import { createUserStore } from '@/core/state/create-store'
import type { ArticleOverlay } from './codes'

export type ArticleUi = {
  /** The page whose state it is. */
  owner: string | null
  /** The index of the current row. */
  line: number
  /** The article is being read aloud. */
  playing: boolean
  /** How often the current row has been read already. */
  pass: number
  /** The rows that were read aloud to their end. */
  heard: readonly number[]
  /** The row whose covered Chinese line was uncovered. */
  revealed: number | null
  overlay: ArticleOverlay | null
  /** The rows that the menu and the explanation are for. */
  menuLine: number | null
  explainLine: number | null
  /** The unfolded speech point. */
  expanded: number | null
  /** The word of the current row that is looked up. */
  word: number | null
  /** The rows as the reader speaks them. */
  texts: readonly string[]
  /** Of the texts; the study language where it isn't known. */
  lang: StudyLang | undefined
}

/** What an article is opened with. */
export type ArticleStart = Pick<
  ArticleUi,
  'line' | 'playing' | 'overlay' | 'menuLine' | 'explainLine'
>

export const ARTICLE_UI_DEFAULT: ArticleUi = {
  owner: null,
  line: 0,
  playing: false,
  pass: 0,
  heard: [],
  revealed: null,
  overlay: null,
  menuLine: null,
  explainLine: null,
  expanded: 0,
  word: null,
  texts: [],
  lang: undefined,
}

type ArticleUiState = ArticleUi & {
  set(patch: Partial<ArticleUi>): void
  enter(owner: string, start: ArticleStart): void
}

/** The state of the article that is on show. */
export const useArticleUi = createUserStore<ArticleUiState>('articleUi', setState => ({
  ...ARTICLE_UI_DEFAULT,
  set: patch => setState(patch),
  enter: (owner, start) => setState({ ...ARTICLE_UI_DEFAULT, ...start, owner }),
}))
