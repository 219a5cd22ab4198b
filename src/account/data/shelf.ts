import { and, asc, eq, getTableColumns, getTableName, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Db } from '@/core/db/database'
import {
  accountShelf,
  browsedSources,
  cardEdits,
  clips,
  dismissed,
  downloads,
  items,
  known,
  localKv,
  prepTasks,
  progress,
  readerSettings,
  reports,
  savedLines,
  savedWords,
  sourcePrefs,
  sources,
  syncRows,
  syncState,
  transcriptLines,
} from '@/core/db/schema'

// The tables hold the rows of one owner at a time. Those of the others wait on a shelf, as JSON
// that SQLite writes and reads by itself: a library can be too big for the script engine.

/** The account has the row as it stands here, so it will come again with the sync. */
const unlessSent = (kind: string, key: string) =>
  sql.raw(`exists (select 1 from sync_rows where kind = 'new ${kind}' and key = ${key})
    or not exists (select 1 from sync_rows where kind = '${kind}' and key = ${key})`)

/** Feeds bring their items again; a saved line needs its item whatever the feed does. */
const unlessFeedItem = (key: string) =>
  sql.raw(`not (${key} glob 'podcast:*' or ${key} glob 'rss:*')
    or ${key} in (select item_key from saved_lines)`)

type OwnedTable = {
  table: SQLiteTable
  /** Which rows stay however long their owner is gone; all of them without it. */
  keep?: SQL
  /** Which rows are the owner's; all of them without it. */
  owned?: SQL
}

const NONE = sql`false`

const TABLES: readonly OwnedTable[] = [
  { table: sources, keep: unlessSent('source', 'sources.key') },
  { table: browsedSources, keep: NONE },
  { table: items, keep: unlessFeedItem('items.key') },
  { table: prepTasks, keep: NONE },
  { table: downloads, keep: NONE },
  { table: transcriptLines, keep: unlessFeedItem('transcript_lines.item_key') },
  { table: progress, keep: unlessSent('progress', 'progress.item_key') },
  { table: savedWords, keep: unlessSent('word', 'saved_words.id') },
  { table: savedLines },
  { table: known },
  { table: dismissed },
  { table: cardEdits },
  { table: reports },
  { table: sourcePrefs },
  { table: readerSettings },
  { table: clips },
  {
    table: localKv,
    // The others are the device's, whoever uses it.
    owned: sql`key <> 'onboarded' and key not glob 'account.*' and key not glob 'device.*'`,
  },
  // Without what was sent, the sync begins anew; it may not take what is missing for deleted.
  { table: syncRows, keep: sql`kind glob 'new *'` },
  { table: syncState, keep: sql`key in ('decision', 'claimed')` },
]

const columnsOf = (table: SQLiteTable) => Object.values(getTableColumns(table))
const list = (parts: SQL[]) => sql.join(parts, sql`, `)

/** Puts the rows of all tables on the owner's shelf. */
export function setAside(db: Db, owner: string): void {
  for (const { table, keep = sql`true`, owned = sql`true` } of TABLES) {
    const pairs = columnsOf(table).map(
      column => sql`${sql.raw(`'${column.name}'`)}, ${sql.identifier(column.name)}`,
    )
    db.run(sql`
      insert into account_shelf (owner, tbl, keep, data)
      select ${owner}, ${getTableName(table)}, ${keep}, json_object(${list(pairs)})
      from ${table} where ${owned} order by rowid`)
  }
  clearTables(db)
}

export function clearTables(db: Db): void {
  for (const { table, owned = sql`true` } of TABLES) db.delete(table).where(owned).run()
}

/** Brings the owner's rows back from the shelf into tables that are empty. */
export function bringBack(db: Db, owner: string): void {
  for (const { table } of TABLES) {
    const ofTable = and(eq(accountShelf.owner, owner), eq(accountShelf.tbl, getTableName(table)))
    const columns = columnsOf(table)
    const values = columns.map(column => {
      const value = sql`json_extract(data, ${sql.raw(`'$.${column.name}'`)})`
      // A column that came with an update of the app while the row lay here.
      const isFilled = column.notNull && column.default !== undefined
      return isFilled ? sql`coalesce(${value}, ${column.default})` : value
    })
    // In SQLite's own form a row is parsed once and not for each column, which halves the time.
    db.run(sql`
      insert into ${table} (${list(columns.map(({ name }) => sql`${sql.identifier(name)}`))})
      with shelved as materialized
        (select id, jsonb(data) as data from account_shelf where ${ofTable})
      select ${list(values)} from shelved order by id`)
    db.delete(accountShelf).where(ofTable).run()
  }
}

export const hasShelf = (db: Db, owner: string): boolean =>
  db.select().from(accountShelf).where(eq(accountShelf.owner, owner)).limit(1).get() !== undefined

/** The values of a column in the rows of all who are away. */
export function shelvedValues(db: Db, column: SQLiteColumn): string[] {
  const value = sql<string>`json_extract(${accountShelf.data}, ${`$.${column.name}`})`
  const ofTable = eq(accountShelf.tbl, getTableName(column.table))
  const rows = db.select({ value }).from(accountShelf).where(ofTable).all()
  return rows.map(row => row.value)
}

export function dropShelf(db: Db, owner: string): void {
  db.delete(accountShelf).where(eq(accountShelf.owner, owner)).run()
}

/** Drops what the account or a feed can bring again. Tells whether there was any. */
export function thinShelf(db: Db, owner: string): boolean {
  const mayGo = and(eq(accountShelf.owner, owner), eq(accountShelf.keep, 0))
  return db.delete(accountShelf).where(mayGo).run().changes > 0
}

/** The small files that lie beside the tables; their text is shelved under their name. */
export type ShelvedFile = 'settings.json' | 'flows.json'

export function putFile(db: Db, owner: string, name: ShelvedFile, text: string): void {
  dropFile(db, owner, name)
  db.insert(accountShelf).values({ owner, tbl: name, keep: 1, data: text }).run()
}

const isFile = (owner: string, name: ShelvedFile) =>
  and(eq(accountShelf.owner, owner), eq(accountShelf.tbl, name))

export const readFile = (db: Db, owner: string, name: ShelvedFile): string | null =>
  db.select().from(accountShelf).where(isFile(owner, name)).orderBy(asc(accountShelf.id)).get()
    ?.data ?? null

export function dropFile(db: Db, owner: string, name: ShelvedFile): void {
  db.delete(accountShelf).where(isFile(owner, name)).run()
}
