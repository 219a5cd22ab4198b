import startSqlite, { type Database, type PreparedStatement } from '@sqlite.org/sqlite-wasm'
import { moduleOf, SharedObject } from './expo'

const sqlite = await startSqlite()

type Bound = Record<string, string | number | null | Uint8Array>

class NativeStatement extends SharedObject {
  db!: Database
  prepared!: PreparedStatement
  #rows: unknown[][] = []

  runSync(_db: unknown, values: Bound, blobs: Bound) {
    const params = Object.values({ ...values, ...blobs })
    if (params.length > 0) this.prepared.bind(params)
    this.#rows = []
    try {
      while (this.prepared.step()) this.#rows.push(this.prepared.get([]))
    } finally {
      this.prepared.reset(true)
    }
    return {
      changes: this.db.changes(),
      lastInsertRowId: Number(sqlite.capi.sqlite3_last_insert_rowid(this.db)),
      firstRowValues: this.#rows.shift() ?? [],
    }
  }
  getColumnNamesSync() {
    return this.prepared.getColumnNames()
  }
  getAllSync() {
    return this.#rows.splice(0)
  }
  finalizeSync() {
    this.prepared.finalize()
  }
}

/** The phone's SQLite, kept in memory: one file has the same rows however often it is opened. */
export function databasesIn(folder: string) {
  const opened = new Map<string, Database>()

  class NativeDatabase extends SharedObject {
    #db: Database
    constructor(path: string) {
      super()
      this.#db = opened.get(path) ?? new sqlite.oo1.DB(':memory:')
      opened.set(path, this.#db)
      const tell = (_context: number, _operation: number, _schema: string, tableName: string) =>
        setImmediate(() =>
          ExpoSQLite.emit('onDatabaseChange', { databaseFilePath: path, tableName }),
        )
      sqlite.capi.sqlite3_update_hook(this.#db, tell, 0)
    }
    initSync() {}
    closeSync() {}
    execSync(sql: string) {
      this.#db.exec(sql)
    }
    prepareSync(statement: NativeStatement, sql: string) {
      statement.db = this.#db
      statement.prepared = this.#db.prepare(sql)
    }
  }

  const ExpoSQLite = moduleOf({
    defaultDatabaseDirectory: `${folder}/files/SQLite`,
    bundledExtensions: {},
    ensureDatabasePathExistsSync() {},
    NativeDatabase,
    NativeStatement,
    NativeSession: SharedObject,
  })
  return { ExpoSQLite }
}
