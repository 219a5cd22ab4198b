import { databases } from '@/platform/database'
import type { Database } from '@/platform/database/types'
import { openDb } from './database'
import { DATABASE_NAME } from './database-name'
import { migrate } from './migrate'

let connection: Database | undefined

function connect() {
  connection ??= databases.open(DATABASE_NAME)
  return connection
}

/** The app's one database. It opens with the first query and stays open. */
export const db = openDb(connect)

export const onTableChange: Database['onTableChange'] = listener =>
  connect().onTableChange(listener)

/** Nobody may read or write a table before the first run has succeeded. */
export const runMigrations = async (): Promise<void> => migrate(connect())

/** For one that can't be upgraded: whoever asks next finds what has taken its place. */
export function closeDatabase(): void {
  connection?.close()
  connection = undefined
}
