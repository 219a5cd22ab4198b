import { inSteps } from '../in-steps'
import type { Database } from './types'

/**
 * Prepares a connection for `giveBackRoom`. `auto_vacuum` works only if it is set before the first
 * table exists, and is set only once, because that writes to the file. `secure_delete` overwrites
 * what is deleted from a page.
 */
export function expectGivingBack(db: Database): void {
  db.exec('PRAGMA secure_delete = FAST')
  if (read(db, 'auto_vacuum') === 0) db.exec('PRAGMA auto_vacuum = INCREMENTAL')
}

/** Takes about a millisecond, because pages from the end of the file move into the free ones. */
const PAGES_AT_ONCE = 20

/** Frees the space of deleted rows with SQLite's incremental vacuum, in short steps. */
export async function giveBackRoom(db: Database): Promise<void> {
  // A file from an earlier version has to be rewritten once.
  if (read(db, 'auto_vacuum') === 0) db.exec('VACUUM')
  await inSteps(cutFreePages(db))
}

function* cutFreePages(db: Database) {
  while (read(db, 'freelist_count') !== 0) {
    db.exec(`PRAGMA incremental_vacuum(${PAGES_AT_ONCE})`)
    yield
  }
}

function read(db: Database, setting: string) {
  const statement = db.prepare(`PRAGMA ${setting}`)
  const [row] = statement.values()
  statement.finalize()
  return row?.[0]
}
