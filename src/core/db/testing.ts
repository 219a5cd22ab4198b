import { openTestDatabase } from '@/platform/database/testing'
import { type Db, openDb } from './database'
import { migrate } from './migrate'

/** A fresh, empty library for a unit test, on the real SQLite. */
export async function openTestDb(): Promise<Db> {
  const connection = await openTestDatabase()
  migrate(connection)
  return openDb(() => connection)
}
