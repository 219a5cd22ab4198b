// One SQLite database on one connection, used synchronously on the script thread.

export type SqlValue = null | number | string | Uint8Array
export type SqlRow = Record<string, SqlValue>

export type Statement = {
  run(params?: readonly SqlValue[]): { changes: number; lastInsertRowId: number }
  /** The first row, or null. */
  get(params?: readonly SqlValue[]): SqlRow | null
  all(params?: readonly SqlValue[]): SqlRow[]
  /** The rows as lists of values in column order, which is what query builders want. */
  values(params?: readonly SqlValue[]): SqlValue[][]
  finalize(): void
}

export type Database = {
  exec(sql: string): void
  prepare(sql: string): Statement
  /** All or nothing. Inside another transaction it becomes a savepoint of it. */
  transaction<T>(work: () => T): T
  /** Called with the table's name for each row written. Returns the way to stop. */
  onTableChange(listener: (table: string) => void): () => void
  close(): void
}

export type SaveFailure = 'diskFull' | 'unknown'

export type DatabaseHost = {
  /**
   * Makes `open` possible. The browser reads the stored database into memory here and rejects
   * with a `StoreDamaged` error when it is no database any more; the phone has nothing to do.
   */
  load(name: string): Promise<void>
  open(name: string): Database
  /** Resolves when everything committed so far would survive the end of the process. */
  saved(): Promise<void>
  /** Told of commits that could not be kept (they are tried again), and null once they are. */
  onSaveFailure(listener: (failure: SaveFailure | null) => void): () => void
  /** Keeps the stored database aside under another name, so that the app can start anew. */
  setAside(name: string): Promise<void>
}
