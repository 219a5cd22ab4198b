import { loadAccount } from '@/account/account'
import { closeDatabase, DATABASE_NAME, runMigrations } from '@/core/db/open'
import { databases } from '@/platform/database'
import { files } from '@/platform/files'
import { oneTab } from '@/platform/one-tab'
import { NotSecurePage } from '@/platform/one-tab/types'
import { StorageError, type StorageErrorCode } from '@/platform/storage-errors'
import { stopPlayback } from '@/playback/core/playback'

export type StorageFailure = 'notSecure' | StorageErrorCode | 'notUpgraded' | 'unknown'

class UpgradeError extends Error {
  override name = 'UpgradeError'
}

let opening: Promise<void> | null = null

/**
 * Makes the user's data readable, once for all who ask; after a failure the next one tries again.
 * Nothing may read files or tables before it resolves.
 */
export function openStorage(onOpenElsewhere = () => {}): Promise<void> {
  opening ??= open(onOpenElsewhere).catch(error => {
    opening = null
    throw error
  })
  return opening
}

async function open(onOpenElsewhere: () => void): Promise<void> {
  await oneTab.claim(onOpenElsewhere)
  await Promise.all([files.load(), databases.load(DATABASE_NAME), loadAccount()])
  await runMigrations().catch(error => {
    throw new UpgradeError(error instanceof Error && error.message ? error.message : String(error))
  })
}

export function storageFailureOf(error: unknown): StorageFailure {
  if (error instanceof NotSecurePage) return 'notSecure'
  if (error instanceof UpgradeError) return 'notUpgraded'
  return error instanceof StorageError ? error.code : 'unknown'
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
