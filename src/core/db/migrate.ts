import type { Database } from '@/platform/database/types'
import { migrationJournal } from './journal'
import { migrations } from './migrations'

/**
 * Brings a database to the newest schema. Each migration and the note that it ran are one
 * transaction, so that a run that fails or is cut off goes on from there the next time.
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
