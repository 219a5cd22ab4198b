import { useState } from 'react'
import { isDemoId } from '@/core/state/demo-ids'
import { useFrozenStore, useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams, useSpentPlace } from '@/nav/page-params'
import { GoesOn } from '@/ui/kit/while-seen'
import { ArticlePage } from './ArticlePage'
import { overlayOfCode, overlayOfParam } from './codes'
import { demoActions, useDemoArticleView } from './demo/demo-article'
import { GoneArticle } from './GoneArticle'
import { liveActions, useLiveArticle } from './live-view'
import { Missing } from './Missing'
import type { ArticlePageProps } from './types'

/** A web article, an excerpt or a chapter. */
export function ArticleScreen() {
  const { id = '', overlay, at } = usePageParams<Record<string, string>>()
  const requested = useRequestedCode('article')
  const isScene = useScene()
  // Where the page begins; what comes later is its own.
  const [start] = useState(() => ({
    overlayAtStart: overlayOfParam(overlay) ?? overlayOfCode(requested),
    playingAtStart: isScene && useFrozenStore.getState().params.reading !== 'paused',
    lineAtStart: at && /^\d+$/.test(at) ? Number(at) : undefined,
  }))
  const Article = isScene || isDemoId(id) ? DemoArticle : LiveArticle
  return (
    <GoesOn>
      <Article id={id} requested={requested} {...start} />
    </GoesOn>
  )
}

type Props = Omit<ArticlePageProps, 'view' | 'actions'> & { id: string }

function DemoArticle({ id, ...page }: Props) {
  const view = useDemoArticleView(id)
  if (!view) return <Missing requested={page.requested} />
  return <ArticlePage view={view} actions={demoActions} {...page} />
}

function LiveArticle({ id, ...page }: Props) {
  const article = useLiveArticle(id)
  const { requested } = page
  useSpentPlace(article.status === 'ready')
  switch (article.status) {
    case 'ready': {
      const { view } = article
      // The whole text begins where the user is in it, and not where the summary was left.
      const part = view.summaryOnly ? 'summary' : 'whole'
      return <ArticlePage key={part} view={view} actions={liveActions} {...page} />
    }
    case 'loading':
      return <Missing requested={requested} loading={article} />
    case 'failed':
      return <Missing requested={requested} onRetry={article.onRetry} />
    default:
      return <GoneArticle itemKey={id} requested={requested} line={page.lineAtStart} />
  }
}
