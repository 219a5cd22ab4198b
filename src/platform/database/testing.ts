import type { Database } from './types'
import { openConnection } from './wasm-connection'
import { loadEngine } from './wasm-engine'

/** A fresh, empty database for a unit test: the real SQLite, kept nowhere. */
export async function openTestDatabase(): Promise<Database> {
  return openConnection(await loadEngine(), ':memory:')
}
