import { joinDot } from '@/core/labels'
import { asIs } from '@/core/ui-lang/ui-lang'
import type { TextRun } from '@/design/text/ta-layout'
import type { FeedFilter, FeedScope, HideKey } from '../today-ui'
import { type CardKind, type FeedCardView, lengthOf, run, sourceRun } from './card'

export const FEED_SCOPES: readonly { key: FeedScope; label: string }[] = [
  { key: 'rec', label: '推荐' },
  { key: 'subs', label: '更新' },
]

const KIND_LABEL: Record<CardKind, string> = { episode: '播客', video: '视频', article: '文章' }

export const FEED_FILTERS: readonly { key: FeedFilter; label: string }[] = [
  { key: 'all', label: '全部' },
  { key: 'episode', label: KIND_LABEL.episode },
  { key: 'video', label: KIND_LABEL.video },
  { key: 'article', label: KIND_LABEL.article },
]

/** Returns the kind and the length of a card's item. */
export const listMeta = ({ show, kind, look }: FeedCardView): string =>
  show ? '节目' : joinDot(KIND_LABEL[kind], lengthOf(look))

const TOAST_TITLE_MAX = 12

export function hiddenLabel({ kind }: HideKey, showTitle: string): string {
  if (kind === 'item') return '这张不再出现，同一来源会少出现'
  const title = [...showTitle]
  const short = title.length > TOAST_TITLE_MAX ? [...title.slice(0, TOAST_TITLE_MAX), '…'] : title
  return `不再推荐「${asIs(short.join(''))}」`
}

/** Returns the title and source that identify a card above its menu. */
export const menuHead = (card: FeedCardView): TextRun[] => [
  run('jp', card.title),
  run('cn', ' · '),
  sourceRun(card),
]

export const noShowLabel = (showTitle: string): TextRun[] => [
  run('cn', '不再推荐「'),
  run('jp', showTitle),
  run('cn', '」'),
]
