import { kvGet, kvSet } from './db/accessors/kv'
import type { Db } from './db/database'

// Small values that the app remembers for its user, such as what they have half typed.

let store: Db | null = null

/**
 * Has the user's values read from and written to a database. It must be called before the first page
 * is drawn, because pages remember what they found. With null, nothing is found and nothing kept.
 */
export function openUserValues(db: Db | null): void {
  store = db
}

export const userValue = (key: string): unknown => store && kvGet(store, key)

export function keepUserValue(key: string, value: unknown): void {
  if (store) kvSet(store, key, value)
}
