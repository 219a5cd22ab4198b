import type { SavedLine } from '@/core/db/saved-records'
import { fixtureErrors } from '../fixture-builders'
import { ITEMS } from './items'
import { SOURCES } from './sources'

const KIND = {
  episode: 'podcast',
  article: 'article',
  video: 'youtube',
  'local-video': 'local-video',
} as const

/** Returns the description of an item that its saved lines and speech points contain. */
export function savedFrom(itemKey: string): SavedLine['source'] {
  const item = ITEMS.find(({ key }) => key === itemKey)
  const source = SOURCES.find(({ key }) => key === item?.sourceKey)
  if (!item || !source) {
    fixtureErrors.push(`假数据：没有「${itemKey}」`)
    return { kind: 'podcast', show: '', episode: '', episodeKey: itemKey }
  }
  return {
    kind: KIND[item.kind],
    show: source.title,
    episode: item.kind === 'episode' ? `#${item.episodeNo} ${item.title}` : item.title,
    episodeKey: itemKey,
  }
}
