import { expect, it } from 'vitest'
import { isFinished, isUnread, UNREAD_MS } from './item-time'

it.each([
  [570, 600, true],
  [569, 600, false],
  [3480, 3600, false],
  [3540, 3600, true],
  [5, 0, false],
  [5, null, false],
])('%d s played of %d s count as finished: %s', (position, duration, expected) => {
  expect(isFinished(position, duration)).toBe(expected)
})

it.each([
  [{ readAt: null, publishedAt: null }, true],
  [{ readAt: null, publishedAt: 1 }, true],
  [{ readAt: null, publishedAt: 0 }, false],
  [{ readAt: 5, publishedAt: 1 }, false],
])('%j is unread after 30 days: %s', (item, expected) => {
  expect(isUnread(item, UNREAD_MS)).toBe(expected)
})
