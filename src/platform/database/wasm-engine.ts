import startSqlite, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { StorageError } from '@/platform/storage-errors'
import { installMemoryFiles } from './memory-files'

/** The package's types leave out the options of its start function. */
const start = startSqlite as (options?: { locateFile(): string }) => Promise<Sqlite3Static>

let engine: Promise<Sqlite3Static> | undefined

/** SQLite in WebAssembly, started once. */
export function loadEngine(): Promise<Sqlite3Static> {
  engine ??= startEngine().catch(error => {
    engine = undefined
    throw error
  })
  return engine
}

async function startEngine() {
  const sqlite = await start(programOptions()).catch(error => {
    throw new StorageError('notFetched', error)
  })
  installMemoryFiles(sqlite)
  return sqlite
}

function programOptions() {
  // In Node, where the unit tests run, the package finds its program by itself. That is also
  // why this is no import: Node has no loader for it.
  if (typeof window === 'undefined') return undefined
  const address: string = require('@sqlite.org/sqlite-wasm/sqlite3.wasm')
  return { locateFile: () => address }
}
