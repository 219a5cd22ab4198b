import { count } from 'drizzle-orm'
import { loadAccount } from '@/account/account'
import { DATABASE_NAME } from '@/core/db/database-name'
import { closeDatabase, db, runMigrations } from '@/core/db/open'
import { localKv } from '@/core/db/schema'
import { databases } from '@/platform/database'
import { files } from '@/platform/files'
import { oneTab } from '@/platform/one-tab'
import { stopPlayback } from '@/playback/core/playback'
import './full-disk'
import { UpgradeError } from './storage-failure'

let opening: Promise<void> | null = null

/**
 * Makes the user's data readable, once for all who ask; after a failure the next one tries again.
 * Nothing may read files or tables before it resolves.
 */
export function openStorage(): Promise<void> {
  opening ??= open().catch(error => {
    opening = null
    throw error
  })
  return opening
}

async function open(): Promise<void> {
  await oneTab.claim(() => {})
  await Promise.all([files.load(), databases.load(DATABASE_NAME), loadAccount()])
  await runMigrations().catch(error => {
    throw new UpgradeError(error instanceof Error && error.message ? error.message : String(error))
  })
  // Whoever's account can't be read here would be taken for a new user.
  db.select({ rows: count(localKv.value) })
    .from(localKv)
    .get()
}

/** Keeps a database that can't be used under another name; the next opening starts an empty one. */
export async function setAside(): Promise<void> {
  closeDatabase()
  await databases.saved()
  await databases.setAside(DATABASE_NAME)
}

oneTab.beforeLettingGo(async () => {
  await stopPlayback()
  await databases.saved()
})
