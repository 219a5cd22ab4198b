import { liveTitle } from '@/core/labels'
import type { DemoItem } from '@/scenes/data/items'
import type { CardKind } from '../model/card'

export const itemTitle = (item: Pick<DemoItem, 'title' | 'episodeNo'>): string =>
  liveTitle({ title: item.title, episode: item.episodeNo ?? null })

export const kindOf = ({ kind }: DemoItem): CardKind => (kind === 'local-video' ? 'video' : kind)
