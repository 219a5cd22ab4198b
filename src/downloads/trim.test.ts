import { eq } from 'drizzle-orm'
import { beforeEach, expect, it } from 'vitest'
import { saveDownload } from '@/core/db/accessors/downloads'
import type { Db } from '@/core/db/database'
import { items } from '@/core/db/schema'
import { openTestDb } from '@/core/db/testing'
import { overCap, trimDownloads } from './trim'

const GB = 1_000_000_000

let db: Db
beforeEach(async () => {
  db = await openTestDb()
})

type Kept = { gb?: number; openedAt?: number; finishedAt?: number; state?: 'done' | 'failed' }

function add(key: string, { gb = 0, openedAt = 1, finishedAt, state = 'done' }: Kept, day = 1) {
  const item = { key, sourceKey: 's', kind: 'episode' as const, title: key, addedAt: 1 }
  db.insert(items)
    .values({ ...item, publishedAt: day, finishedAt })
    .run()
  saveDownload(db, key, { state, bytes: gb * GB, openedAt })
}

function trim(more: Partial<Parameters<typeof trimDownloads>[0]> = {}) {
  const removed: string[] = []
  trimDownloads({
    db,
    settings: { deleteAfterListen: true, storageCapGb: 5 },
    keepOneSources: [],
    inUse: [],
    remove: key => removed.push(key),
    ...more,
  })
  return removed
}

it('deletes episodes that were finished and not opened again', () => {
  add('heard', { openedAt: 900, finishedAt: 1000 })
  add('heard again', { openedAt: 1005, finishedAt: 1000 })
  add('not yet', {})
  expect(trim()).toEqual(['heard'])
  expect(trim({ settings: { deleteAfterListen: false, storageCapGb: 5 } })).toEqual([])
})

it('keeps only the newest episode if the user wants that', () => {
  add('s#old', {}, 1)
  add('s#older', {}, 0)
  add('s#new', {}, 2)
  expect(trim({ keepOneSources: ['s'] })).toEqual(['s#old', 's#older'])
})

it('in a feed without dates, treats the first episode as the newest', () => {
  add('s#9', {})
  add('s#10', {})
  db.update(items).set({ publishedAt: null, listedAt: 1 }).run()
  db.update(items).set({ listedAt: 2 }).where(eq(items.key, 's#10')).run()
  expect(trim({ keepOneSources: ['s'] })).toEqual(['s#9'])
})

it.each([
  ['the oldest', [], ['c']],
  ['the next one when the oldest is in use', ['c'], ['a']],
])('stays within the storage limit by deleting %s', (_, inUse, removed) => {
  add('b', { gb: 1, openedAt: 3 })
  add('c', { gb: 3, openedAt: 1 })
  add('half', { gb: 1, openedAt: 1, state: 'failed' })
  add('a', { gb: 2, openedAt: 2 })
  expect(overCap(db, 5)).toBe(2 * GB)
  expect(trim({ inUse })).toEqual(removed)
})
