import { inSteps } from '../in-steps'
import type { Database } from './types'

/**
 * Prepares a connection for `giveBackRoom`. A file has to be told before it has any table, and only
 * once: that writes to it. What is deleted from a page is overwritten at once.
 */
export function expectGivingBack(db: Database): void {
  db.exec('PRAGMA secure_delete = FAST')
  if (read(db, 'auto_vacuum') === 0) db.exec('PRAGMA auto_vacuum = INCREMENTAL')
}

/** Each takes about a millisecond, since pages from the end of the file move into the free ones. */
const PAGES_AT_ONCE = 20

/** Gives back the room of deleted rows, a little at a time. */
export async function giveBackRoom(db: Database): Promise<void> {
  // A file from an earlier version is written anew once.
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
