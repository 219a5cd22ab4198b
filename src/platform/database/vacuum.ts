import { runTimeSliced } from '../time-sliced'
import type { Database } from './types'

/**
 * Prepares a connection for `vacuumDatabase`. `auto_vacuum` works only if it is set before the
 * first table exists, and is set only once, because that writes to the file. `secure_delete`
 * overwrites what is deleted from a page.
 */
export function enableIncrementalVacuum(db: Database): void {
  db.exec('PRAGMA secure_delete = FAST')
  if (read(db, 'auto_vacuum') === 0) db.exec('PRAGMA auto_vacuum = INCREMENTAL')
}

/** Takes about a millisecond, because pages from the end of the file move into the free ones. */
const PAGES_AT_ONCE = 20

/** Frees the space of deleted rows with SQLite's incremental vacuum, in short steps. */
export async function vacuumDatabase(db: Database): Promise<void> {
  // A file from an earlier version has to be rewritten once.
  if (read(db, 'auto_vacuum') === 0) db.exec('VACUUM')
  await runTimeSliced(vacuumSteps(db))
}

function* vacuumSteps(db: Database) {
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
