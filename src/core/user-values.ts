import { kvGet, kvSet } from './db/accessors/kv'
import type { Db } from './db/database'

// Small values of the current user, such as drafts, for modules that also run before the database is
// open.

let store: Db | null = null

/**
 * Sets the database that holds the values. Call it before the first render, because pages read their
 * drafts only once. With null, nothing is read or saved.
 */
export function openUserValues(db: Db | null): void {
  store = db
}

export const userValue = (key: string): unknown => store && kvGet(store, key)

export function keepUserValue(key: string, value: unknown): void {
  if (store) kvSet(store, key, value)
}
