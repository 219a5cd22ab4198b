import { isJapanese } from '@/core/lang/packs'
import { back } from '@/nav/navigate-ops'
import type { ControlTapProps } from '@/nav/tap'
import type { ArticleView } from './types'
import type { ArticlePage } from './use-article-page'

export type PageProps = {
  page: ArticlePage
  /** Opens the menu of a page that has only a summary. */
  openMenu?: () => void
}

/** Returns the controls above the text, for the app's look and the designed one. */
export function topControls({ page, openMenu }: PageProps) {
  const { view, act, isStudy } = page
  const { key, sourceKey, sourceTitle, backPlain, summaryOnly, pending, pointCount } = view
  const hasPoints = isStudy && isJapanese(view.lines[0]?.cue.sourceLang)
  const toSource: ControlTapProps = { k: 'back', params: { id: sourceKey } }
  const more: ControlTapProps = summaryOnly
    ? { k: 'more', ...(openMenu && { drawn: true, onPress: openMenu }) }
    : { k: 'more', onPress: () => act.open('more') }
  const points = pending ? '' : `，${pointCount} 个`
  return {
    back: backPlain
      ? { ...toSource, onPress: back }
      : ({ labelOverride: '返回', onPress: back } satisfies ControlTapProps),
    site: backPlain || sourceTitle === '' ? undefined : { name: sourceTitle, tap: toSource },
    points: hasPoints
      ? {
          count: pending ? '…' : String(pointCount),
          tap: {
            k: 'points',
            params: { id: key, kind: 'article' },
            labelOverride: `这篇的口语点${points}`,
          } satisfies ControlTapProps,
        }
      : undefined,
    more,
    origin: summaryOnly || !(view.url || view.demo) ? undefined : originTap(view),
  }
}

export const originTap = ({ url }: ArticleView): ControlTapProps => ({
  k: 'origin',
  payload: url ? { url } : undefined,
})
