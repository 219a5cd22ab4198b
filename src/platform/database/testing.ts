import type { Database } from './types'
import { openConnection } from './wasm-connection'
import { loadEngine } from './wasm-engine'

/** Opens an empty database in memory, with the real SQLite. For unit tests. */
export async function openTestDatabase(): Promise<Database> {
  return openConnection(await loadEngine(), ':memory:')
}
