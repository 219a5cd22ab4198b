import { expect, it } from 'vitest'
import { bucketKey, cleanEvent, countsToEvents, dayKey, parseBucketKey } from './events'

const GOOD = { id: 'a', type: 'action', name: 'lookup', count: 1, day: '2026-02-31', at: 5 }

it.each([
  [{ name: 'lookup' }, 'lookup'],
  [{ name: 'screen', code: 'today' }, 'screen||today'],
  [{ name: 'watch_time', code: 'study', platform: 'podcast' }, 'watch_time|podcast|study'],
])('counts %j under the key %s, which can be parsed again', ({ name, ...detail }, key) => {
  expect(bucketKey(name, detail)).toBe(key)
  expect(parseBucketKey(key)).toEqual({ name, ...detail })
})

it("drops details that an event can't contain", () => {
  expect(bucketKey('feature', { code: 'two words', platform: 'YouTube' })).toBe('feature')
  for (const key of ['lookup|||', 'unknown', 'screen||two words', 'screen|YouTube|today'])
    expect(parseBucketKey(key)).toBeNull()
})

it.each([
  [{ ...GOOD, extra: 1 }, GOOD],
  [
    { ...GOOD, type: 'error', name: 'crash', code: 'a b' },
    { ...GOOD, type: 'error', name: 'crash' },
  ],
  [{ ...GOOD, code: 'a b' }, null],
  [{ ...GOOD, name: 'crash' }, null],
  [{ ...GOOD, count: 0 }, null],
  [{ ...GOOD, day: '2026-13-01' }, null],
  [{ ...GOOD, at: 0.5 }, null],
  [[GOOD], null],
])('cleans %j', (event, cleaned) => expect(cleanEvent(event)).toEqual(cleaned))

it('turns each counter into one event, dated to the day of the counts', () => {
  const counts = { lookup: 2.6, 'screen||today': 200_000, unknown: 1, feature: Number.NaN }
  const ms = { 'screen||today': 90_000.4, lookup: 0 }
  const events = countsToEvents({ day: '2026-03-08', counts, ms }, () => 'id', 9)
  const common = { id: 'id', type: 'action', day: '2026-03-08', at: 9 }
  expect(events).toEqual([
    { ...common, name: 'lookup', count: 3 },
    { ...common, name: 'screen', count: 100_000, ms: 90_000, code: 'today' },
  ])
})

it("uses the day in the user's time zone", () => {
  expect(dayKey(new Date(2026, 0, 5, 0, 30).getTime())).toBe('2026-01-05')
})
