import type { Database } from 'node-sqlite3-wasm'

// SQLite writes zeros over what is deleted, but earlier states of it lie in the log of writes until
// that is emptied, and now and then in pages whose rows had to move. Of these nothing is left only
// once the whole file is written anew. That takes seconds when it is large: then it waits until the
// host stops or starts. The file's "application id", which has no other use, says that it is due.

/** To be run in the transaction that deletes. */
export const NOTE_REMAINS = 'PRAGMA application_id = 1'

/** Written anew in a fraction of a second. */
const SMALL_BYTES = 10_000_000

const pragmaOf = (db: Database, pragma: string) => Number(db.get(`PRAGMA ${pragma}`)?.[pragma])

const emptyLog = (db: Database) => db.exec('PRAGMA wal_checkpoint(TRUNCATE)')

export function clearRemains(db: Database): void {
  if (pragmaOf(db, 'application_id') === 0) return
  try {
    db.exec('VACUUM; PRAGMA application_id = 0')
    emptyLog(db)
  } catch (error) {
    // The disk may be full. The next start tries again.
    console.warn('Deleted texts may still be in the database file:', (error as Error).message)
  }
}

/** While others wait for their answers. */
export function clearRemainsAtWork(db: Database): void {
  emptyLog(db)
  if (pragmaOf(db, 'page_count') * pragmaOf(db, 'page_size') < SMALL_BYTES) clearRemains(db)
}
