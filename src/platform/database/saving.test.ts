import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Database, DatabaseHost } from './types'

let databases: DatabaseHost
let db: Database

/** What a new process has: the modules afresh, and what the old one left in IndexedDB. */
async function startProcess() {
  vi.resetModules()
  databases = (await import('./index')).databases
  await databases.load('test.db')
  db = databases.open('test.db')
}

const state = () =>
  db
    .prepare(
      `SELECT count(*) AS rows, total(length(text)) AS length,
        (SELECT integrity_check FROM pragma_integrity_check) AS health FROM notes`,
    )
    .get()

const ADD_5_MB = `INSERT INTO notes (text)
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 250)
  SELECT printf('%.20000c', 'x') FROM n;`

beforeEach(async () => {
  vi.stubGlobal('indexedDB', new IDBFactory())
  await startProcess()
  db.exec('CREATE TABLE notes (id INTEGER PRIMARY KEY, text TEXT NOT NULL)')
})

it.each([
  ['a table that grew', ADD_5_MB],
  ['a table emptied and compacted', `${ADD_5_MB} DELETE FROM notes WHERE id > 9; VACUUM;`],
  // With a small cache SQLite writes pages before the transaction ends.
  ['a large transaction', `PRAGMA cache_size = 10; BEGIN; ${ADD_5_MB} COMMIT;`],
  ['a large transaction undone', `PRAGMA cache_size = 10; BEGIN; ${ADD_5_MB} ROLLBACK;`],
  [
    'a part of one undone',
    `PRAGMA cache_size = 10; BEGIN; ${ADD_5_MB} SAVEPOINT a; ${ADD_5_MB} ROLLBACK TO a; COMMIT`,
  ],
])('the next process finds %s', async (_title, sql) => {
  db.exec("INSERT INTO notes (text) VALUES ('first')")
  db.exec(sql)
  const before = state()
  expect(before?.health).toBe('ok')
  await databases.saved()
  await startProcess()
  expect(state()).toEqual(before)
})

it('leaves out a transaction that is still open', async () => {
  db.exec("INSERT INTO notes (text) VALUES ('first')")
  db.exec(`PRAGMA cache_size = 10; BEGIN; ${ADD_5_MB}`)
  await databases.saved()
  await startProcess()
  expect(state()).toEqual({ rows: 1, length: 5, health: 'ok' })
})

it('can be closed and loaded again in one process', async () => {
  db.exec("INSERT INTO notes (text) VALUES ('first')")
  db.close()
  expect(() => databases.open('test.db')).toThrow('not loaded')
  await Promise.all([databases.load('test.db'), databases.load('test.db')])
  db = databases.open('test.db')
  expect(state()?.rows).toBe(1)
})
