import { expect, it } from 'vitest'
import { dayLabel, isFinished, isUnread, UNREAD_MS } from './item-time'

it.each([
  [570, 600, true],
  [569, 600, false],
  [5, 0, false],
  [5, null, false],
])('%d s of %d s are finished: %s', (position, duration, expected) => {
  expect(isFinished(position, duration)).toBe(expected)
})

it.each([
  [{ readAt: null, publishedAt: null }, true],
  [{ readAt: null, publishedAt: 1 }, true],
  [{ readAt: null, publishedAt: 0 }, false],
  [{ readAt: 5, publishedAt: 1 }, false],
])('%j after 30 days is unread: %s', (item, expected) => {
  expect(isUnread(item, UNREAD_MS)).toBe(expected)
})

it.each([
  [new Date(2026, 2, 8, 23, 59), '昨天'],
  [new Date(2026, 2, 7, 23, 59), '更早'],
  [new Date(2026, 2, 9, 20, 0), '今天'],
  [new Date(2026, 2, 12), '今天'],
  [null, '更早'],
])('%s is %s', (time, label) => {
  expect(dayLabel(time?.getTime(), new Date(2026, 2, 9, 0, 1).getTime())).toBe(label)
})
