import { expect, it, vi } from 'vitest'
import type { DbItem, DbPrepTask } from '@/core/db/schema'
import { rowPlayOf, statusOf } from './queue-view'

vi.mock('@/platform/audio', () => import('../core/samples/player'))
vi.mock('@/analysis/item-study', () => ({ studyOf: async () => null }))
vi.mock('@/nav/navigate-ops', () => ({ replaceTo: vi.fn() }))

const heard = (positionSec: number) => ({ positionSec, durationSec: 1000 })
const task = (step: DbPrepTask['step'], state: DbPrepTask['state']) => ({
  step,
  state,
  progress: 40,
})

it.each([
  [{ finishedAt: 1 }, task('transcribe', 'queued'), 2, { text: '学完 · 收藏 2 句' }],
  [heard(500), task('transcribe', 'queued'), 0, { text: '排队转写', tone: 'busy' }],
  [heard(500), task('transcribe', 'running'), 0, { text: '转写中 40%', tone: 'busy' }],
  [heard(1), task('done', 'done'), 0, { text: '1%', pct: 1 }],
  [heard(999), null, 0, { text: '99%', pct: 99 }],
  [heard(0.4), null, 0, null],
  [{ transcript: '{}' }, task('done', 'done'), 0, { text: '有文稿', tone: 'ok' }],
  [{}, task('done', 'done'), 3, { text: '已转写', tone: 'ok' }],
  [{}, task('transcribe', 'failed'), 3, { text: '收藏 3 句' }],
  [{}, null, 0, null],
] as const)('%j with the task %j and %d saved lines shows %j', (item, prep, saved, expected) => {
  const row = { finishedAt: null, positionSec: 0, durationSec: null, transcript: null, ...item }
  expect(statusOf(row as DbItem, prep as DbPrepTask | null, saved)).toEqual(expected)
})

it.each([
  ['a', { itemKey: 'a', playing: true }, { itemKey: 'a', loading: false }, 'playing'],
  ['a', { itemKey: 'a', playing: false }, { itemKey: 'a', loading: false }, 'paused'],
  ['b', { itemKey: 'a', playing: true }, { itemKey: 'b', loading: true }, 'playing'],
  ['a', { itemKey: 'a', playing: true }, { itemKey: 'b', loading: true }, 'paused'],
  ['c', { itemKey: 'a', playing: true }, { itemKey: 'b', loading: true }, null],
])('the row of %s with %j and %j is %s', (key, now, playback, expected) => {
  expect(rowPlayOf(key, now, playback)).toBe(expected)
})
