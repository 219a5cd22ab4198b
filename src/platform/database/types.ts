// One SQLite database on one connection, used synchronously on the script thread.

/** Whole numbers are exact up to 2^53 and come back as numbers; booleans are stored as 0 and 1. */
export type SqlValue = null | number | string | Uint8Array
export type SqlRow = Record<string, SqlValue>

/** Each call takes one value for every `?` of the SQL. */
export type Statement = {
  /** For statements that return no rows; what `RETURNING` gives is read with the others. */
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
  /**
   * Called once or more with the name of each table in which rows were written, after the
   * script that wrote them has run to its end. SQLite keeps silent about `DELETE` without
   * `WHERE` and about tables without row numbers. Returns the way to stop.
   */
  onTableChange(listener: (table: string) => void): () => void
  close(): void
}

export type SaveFailure = 'diskFull' | 'unknown'

export type DatabaseHost = {
  /** Starts what `load` needs in any case, so that it gets ready beside other work. */
  warmUp(): void
  /**
   * Makes `open` possible: the browser reads the stored database into memory here. Rejects with
   * a `StorageError` that tells a damaged database from a browser without storage.
   */
  load(name: string): Promise<void>
  open(name: string): Database
  /** Resolves when everything committed so far would survive the end of the process. */
  saved(): Promise<void>
  /** Whether it would by now. */
  isSaved(): boolean
  /** Gives back the space of deleted rows, and leaves nothing of them on the disk. */
  compact(name: string): Promise<void>
  /** Told of commits that could not be kept (they are tried again), and null once they are. */
  onSaveFailure(listener: (failure: SaveFailure | null) => void): () => void
  /** Keeps a database that `load` refused under another name, so that the app can start anew. */
  setAside(name: string): Promise<void>
}
