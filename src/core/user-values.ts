import { kvGet, kvSet } from './db/accessors/kv'
import type { Db } from './db/database'

// Small values that the app remembers for its user, such as drafts.

let store: Db | null = null

/**
 * Sets the database for the user's values. Call it before the first render, because pages keep what
 * they read. With null, nothing is read or saved.
 */
export function openUserValues(db: Db | null): void {
  store = db
}

export const userValue = (key: string): unknown => store && kvGet(store, key)

export function keepUserValue(key: string, value: unknown): void {
  if (store) kvSet(store, key, value)
}
