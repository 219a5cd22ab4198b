import { beforeEach, describe, expect, it, vi } from 'vitest'
import { openTestDatabase } from './testing'
import type { Database, SqlValue } from './types'

let db: Database

beforeEach(async () => {
  db = await openTestDatabase()
  db.exec('CREATE TABLE notes (id INTEGER PRIMARY KEY, value, label TEXT UNIQUE)')
})

const labels = () =>
  db
    .prepare('SELECT label FROM notes ORDER BY id')
    .values()
    .map(([label]) => label)

const add = (label: string) => db.prepare('INSERT INTO notes (label) VALUES (?)').run([label])

describe('values', () => {
  it.each<[SqlValue, string]>([
    [null, 'null'],
    [0, 'integer'],
    [-7, 'integer'],
    [1793512843793, 'integer'],
    [Number.MAX_SAFE_INTEGER, 'integer'],
    [12.5, 'real'],
    ['', 'text'],
    ['日本語と𠮷野家 🎧', 'text'],
    ['\uFEFFa\0b', 'text'],
    ['長'.repeat(200_000), 'text'],
    [new Uint8Array(), 'blob'],
    [new Uint8Array([0, 255, 7]).subarray(1), 'blob'],
  ])('stores %j as %s', (value, type) => {
    db.prepare('INSERT INTO notes (value) VALUES (?)').run([value])
    const row = db.prepare('SELECT value, typeof(value) AS type FROM notes').get()
    expect(row).toEqual({ value, type })
  })

  it.each([true, undefined, Number.NaN, 2 ** 53, 10n, new Date(0)])('refuses %s', value => {
    const insert = db.prepare('INSERT INTO notes (value) VALUES (?)')
    expect(() => insert.run([value as SqlValue])).toThrow(TypeError)
    expect(labels()).toEqual([])
  })

  it('returns blobs that a later query does not change', () => {
    const select = db.prepare('SELECT ? AS blob')
    const first = select.get([new Uint8Array([1, 2, 3])])
    select.get([new Uint8Array([4, 5, 6])])
    expect(first).toEqual({ blob: new Uint8Array([1, 2, 3]) })
  })
})

describe('statements', () => {
  it('report the number of changed rows and the last row id', () => {
    expect(add('a')).toEqual({ changes: 1, lastInsertRowId: 1 })
    expect(add('b')).toEqual({ changes: 1, lastInsertRowId: 2 })
    expect(db.prepare('UPDATE notes SET value = ?').run([1]).changes).toBe(2)
  })

  it('return the first row, all rows, or none', () => {
    const select = db.prepare('SELECT id, label FROM notes WHERE id > ? ORDER BY id')
    expect(select.get([0])).toBeNull()
    expect(select.all([0])).toEqual([])
    add('a')
    add('b')
    expect(select.get([0])).toEqual({ id: 1, label: 'a' })
    expect(select.all([0])).toEqual([
      { id: 1, label: 'a' },
      { id: 2, label: 'b' },
    ])
    expect(select.values([1])).toEqual([[2, 'b']])
  })

  it('can be used again after an error, but not after finalize', () => {
    const insert = db.prepare('INSERT INTO notes (label) VALUES (?)')
    insert.run(['a'])
    expect(() => insert.run(['a'])).toThrow('UNIQUE constraint failed: notes.label')
    expect(() => insert.run([])).toThrow('0 values for 1 parameters')
    insert.run(['b'])
    expect(labels()).toEqual(['a', 'b'])
    insert.finalize()
    insert.finalize()
    expect(() => insert.run(['c'])).toThrow('finalized')
  })
})

describe('transactions', () => {
  const failing = (work: () => void) => () => {
    work()
    throw new Error('stop')
  }

  it('roll back if an error is thrown', () => {
    expect(() => db.transaction(failing(() => add('a')))).toThrow('stop')
    expect(labels()).toEqual([])
    expect(db.transaction(() => add('b').changes)).toBe(1)
    expect(labels()).toEqual(['b'])
  })

  it('roll back an inner one alone, and inner ones with the outer one', () => {
    db.transaction(() => {
      add('outer')
      expect(() => db.transaction(failing(() => add('inner')))).toThrow('stop')
      db.transaction(() => add('second'))
    })
    expect(labels()).toEqual(['outer', 'second'])
    const outer = failing(() => db.transaction(() => add('third')))
    expect(() => db.transaction(outer)).toThrow('stop')
    expect(labels()).toEqual(['outer', 'second'])
  })

  it('report the cause if SQLite has already rolled back', () => {
    db.exec("CREATE TRIGGER stop BEFORE DELETE ON notes BEGIN SELECT RAISE(ROLLBACK, 'kept'); END")
    add('a')
    expect(() => db.transaction(() => db.exec('DELETE FROM notes'))).toThrow('kept')
    expect(db.transaction(labels)).toEqual(['a'])
  })
})

it('reports the changed tables once the current script has ended', async () => {
  db.exec('CREATE TABLE others (id INTEGER PRIMARY KEY)')
  const listener = vi.fn((_table: string) => db.exec('SELECT 1'))
  const stop = db.onTableChange(listener)
  db.transaction(() => {
    add('a')
    add('b')
    db.exec('INSERT INTO others DEFAULT VALUES')
  })
  expect(listener).not.toHaveBeenCalled()
  await Promise.resolve()
  expect(listener.mock.calls).toEqual([['notes'], ['others']])
  stop()
  add('c')
  await Promise.resolve()
  expect(listener).toHaveBeenCalledTimes(2)
})
