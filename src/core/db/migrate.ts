import type { Database } from '@/platform/database/types'
import { migrationJournal } from './journal'
import { migrations } from './migrations'

/**
 * Migrates a database to the newest schema. Each migration runs in one transaction with the record
 * that it ran, so an interrupted run continues there the next time.
 */
export function migrate(db: Database, entries = migrationJournal.entries): void {
  const pending = entries.map(({ when, tag }) => {
    const text = migrations[tag]
    if (text === undefined) throw new Error(`Missing migration: ${tag}`)
    return { when, statements: text.split('--> statement-breakpoint') }
  })
  db.exec('CREATE TABLE IF NOT EXISTS applied_migrations (journal_when INTEGER PRIMARY KEY)')
  const find = db.prepare('SELECT 1 FROM applied_migrations WHERE journal_when = ?')
  const note = db.prepare('INSERT INTO applied_migrations VALUES (?)')
  try {
    for (const { when, statements } of pending) {
      db.transaction(() => {
        if (find.get([when])) return
        for (const statement of statements) db.exec(statement)
        note.run([when])
      })
    }
  } finally {
    find.finalize()
    note.finalize()
  }
}
