import { openTestDatabase } from '@/platform/database/testing'
import { type Db, openDb } from './database'
import { migrate } from './migrate'

/** Opens a new, empty database for a unit test, with real SQLite. */
export async function openTestDb(): Promise<Db> {
  const connection = await openTestDatabase()
  migrate(connection)
  return openDb(() => connection)
}
