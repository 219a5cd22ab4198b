import startSqlite, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { StorageError } from '@/platform/storage-errors'
import { installMemoryFiles } from './memory-files'

/** The package's types lack the options of its start function. */
const start = startSqlite as (options?: { locateFile(): string }) => Promise<Sqlite3Static>

let engine: Promise<Sqlite3Static> | undefined

/** Loads SQLite's WebAssembly build once. */
export function loadEngine(): Promise<Sqlite3Static> {
  engine ??= startEngine().catch(error => {
    engine = undefined
    throw error
  })
  return engine
}

async function startEngine() {
  const sqlite = await start(engineOptions()).catch(error => {
    throw new StorageError('notFetched', error)
  })
  installMemoryFiles(sqlite)
  return sqlite
}

function engineOptions() {
  // In Node, which runs the unit tests, the package finds the .wasm file by itself. Node has no
  // loader for it, which is why this is `require` and not an import.
  if (typeof window === 'undefined') return undefined
  const url: string = require('@sqlite.org/sqlite-wasm/sqlite3.wasm')
  return { locateFile: () => url }
}
