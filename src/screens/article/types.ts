import type { ComponentType } from 'react'
import type { ArticleImage } from '@/analysis/articles/article-text'
import type { StudyCue } from '@/analysis/item-study'
import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { TextRun } from '@/design/text/ta-layout'
import type { ScreenCode } from '@/nav/codes'
import type { Lookup } from '@/translate/dict/LookupSheet'
import type { MoreItem } from '@/ui/kit/overlays/more-menu'
import type { ArticleOverlay } from './codes'
import type { PageProps } from './page-controls'
import type { Speaker } from './reader'

export type ArticleRow = {
  /** From 0. */
  index: number
  /** As it is shown: "01". */
  no: string
  cue: StudyCue
  saved: boolean
}

/** What the page of an article shows, whether it is the user's or made up for a designed screen. */
export type ArticleView = {
  key: ItemKey
  /** Example data. */
  demo: boolean
  sourceKey: SourceKey
  /** Empty where it isn't known. */
  sourceTitle: string
  title: string
  meta: TextRun[]
  url?: string
  /** The rows are no more than a summary. */
  summaryOnly: boolean
  /** Why the rest can't be had, and the way to try again where that can help. */
  failure?: { text: string; onRetry?: () => void }
  lines: readonly ArticleRow[]
  total: number
  /** How many speech points there are. */
  pointCount: number
  savedCount: number
  /** The speech points that the user knows. */
  known: readonly string[]
  /** The row to begin at. */
  startLine: number
  /** A clip or a chapter, which the user came to from elsewhere than a site. */
  backPlain?: boolean
  /** Comes from a site. */
  subscribed?: boolean
  /** The rows that begin a paragraph. */
  paras?: readonly number[]
  images?: readonly ArticleImage[]
  /** The address of the site's picture. */
  siteArt?: string
  read?: boolean
  /** Has been read to its end. */
  done?: boolean
  /** The rows are still being analysed. */
  pending?: boolean
}

export type ArticleActions = {
  toggleSaved(view: ArticleView, row: ArticleRow): void
  toggleKnown(ruleId: string, isKnown: boolean): void
  /** Keeps where the user is. */
  progress?(itemKey: ItemKey, line: number, positionMs: number, isDone: boolean): void
  more?(view: ArticleView): MoreItem[]
  /** What is known of a word of the row; null while none is looked up. */
  useLookup(view: ArticleView, row: ArticleRow | undefined, word: number | null): Lookup | null
}

export type ArticlePageProps = {
  view: ArticleView
  actions: ArticleActions
  /** What the page was opened for. */
  requested: ScreenCode | null
  overlayAtStart: ArticleOverlay | null
  playingAtStart?: boolean
  /** The row that the page was opened at, in place of where the user left. */
  lineAtStart?: number
  /** The voice that reads the article, unless it is the system's. */
  makeSpeaker?: () => Speaker
  Content?: ComponentType<PageProps>
}
