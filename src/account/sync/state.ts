import { eq } from 'drizzle-orm'
import type { Db } from '@/core/db/database'
import { syncState } from '@/core/db/schema'
import { parseJson } from '@/core/db/stored-json'

/** What the sync remembers of the account whose data is on the device. */
export type SyncMemory = {
  /** The number of the last change of the account that was taken over. */
  cursor: number
  /** This device's own row in the account: when it was written, and as which change. */
  mark: { at: number; rev: number }
  /** What the user wants with data that was on the device before the account. */
  decision: 'merge' | 'paused'
  /** That data is still there, and nobody was asked yet. */
  claimed: boolean
  lastSyncedAt: number
  /** The switch for lines of videos, and when it was last moved. */
  lines: { on: boolean; at: number }
}

export function recall<Name extends keyof SyncMemory>(db: Db, name: Name): SyncMemory[Name] | null {
  const row = db.select().from(syncState).where(eq(syncState.key, name)).get()
  return row ? ((parseJson(row.value) ?? null) as SyncMemory[Name] | null) : null
}

export function remember<Name extends keyof SyncMemory>(
  db: Db,
  name: Name,
  content: SyncMemory[Name] | null,
): void {
  const values = { value: JSON.stringify(content), updatedAt: Date.now() }
  db.insert(syncState)
    .values({ key: name, ...values })
    .onConflictDoUpdate({ target: syncState.key, set: values })
    .run()
}
