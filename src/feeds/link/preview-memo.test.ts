import { beforeEach, expect, it } from 'vitest'
import {
  clearPreviews,
  MAX_PREVIEW_BYTES,
  PREVIEW_TTL_MS,
  peekPreview,
  recalled,
  rememberPreview,
} from './preview-memo'
import type { ResolvedFeed } from './resolve-link'

const hit = (url: string, raw = '') => ({ url, raw, feed: { title: url } }) as ResolvedFeed

beforeEach(clearPreviews)

it('returns a feed under each of its keys, for ten minutes', () => {
  rememberPreview(hit('a'), 0, 'apple:7')
  expect(recalled('a', PREVIEW_TTL_MS - 1)?.url).toBe('a')
  expect(peekPreview('7', PREVIEW_TTL_MS - 1)?.title).toBe('a')
  expect(recalled('a', PREVIEW_TTL_MS)).toBeNull()
  expect(recalled('b', 0)).toBeNull()
})

it('keeps the newest feeds within the size limit', () => {
  const third = 'x'.repeat(MAX_PREVIEW_BYTES / 6)
  for (const url of ['a', 'b', 'c']) rememberPreview(hit(url, third), 0, `link ${url}`)
  rememberPreview(hit('d', third), 0)
  const left = (...keys: string[]) => keys.filter(key => recalled(key, 0))
  expect(left('a', 'link a', 'b', 'link b', 'c', 'd')).toEqual(['b', 'link b', 'c', 'd'])
  rememberPreview(hit('long', third.repeat(4)), 0, 'link long')
  expect(left('b', 'c', 'd', 'long', 'link long')).toEqual(['long', 'link long'])
})
