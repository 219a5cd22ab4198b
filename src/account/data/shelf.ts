import {
  and,
  asc,
  eq,
  getTableColumns,
  getTableName,
  ne,
  not,
  type SQL,
  type SQLWrapper,
  sql,
} from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { PLAYLISTS_KEY } from '@/core/db/accessors/sources'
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
  translations,
} from '@/core/db/schema'
import type { Owner } from '@/core/gate/data-owner'

// The tables hold the rows of one owner at a time. Whoever leaves takes them along: the tables get
// another name, and empty ones their place, which takes no longer with a large library. The row 7 of
// `account_shelf` with `tbl` "items" says whose table `items_7` is. Of a table that the device shares,
// the owner's rows themselves lie there, as JSON. Earlier versions kept all rows so.

/** In place of an owner, for what is to be deleted. */
const THROWN = ''

/** The name under which a table of the same owner lies on the shelf. */
type Beside = (table: SQLiteTable) => SQLWrapper

/** The account has the row as it stands here, so it will come again with the sync. */
const unlessSent = (kind: string, key: SQLiteColumn) => (beside: Beside) => {
  const noted = (kind: string) => sql`(select key from ${beside(syncRows)} where kind = ${kind})`
  const name = sql.identifier(key.name)
  return sql`${name} in ${noted(`new ${kind}`)} or ${name} not in ${noted(kind)}`
}

const listedItems = (owner: string) => sql`
  select listed.value
  from (select data ->> '$.value' as value from account_shelf
      where owner = ${owner} and tbl = 'local_kv' and data ->> '$.key' = ${PLAYLISTS_KEY}) as stored,
    json_each(stored.value, '$.lists') as list, json_each(list.value, '$.keys') as listed`

/**
 * Feeds bring their newest items again. A saved line and the user's own lists need theirs whatever
 * the feed does.
 */
const unlessFeedItem = (beside: Beside, owner: string) =>
  sql`not (key glob 'podcast:*' or key glob 'rss:*')
    or key in (select item_key from ${beside(savedLines)}) or key in (${listedItems(owner)})`

type OwnedTable = {
  table: SQLiteTable
  /** Which rows stay however long their owner is gone; all of them without it. */
  keep?: (beside: Beside, owner: string) => SQL
  /** Which rows are the owner's; all of them without it. */
  owned?: SQL
}

const none = () => sql`false`

const TABLES: readonly OwnedTable[] = [
  { table: sources, keep: unlessSent('source', sources.key) },
  { table: browsedSources, keep: none },
  { table: items, keep: unlessFeedItem },
  { table: prepTasks, keep: none },
  { table: downloads, keep: none },
  { table: transcriptLines, keep: beside => sql`item_key in (select key from ${beside(items)})` },
  { table: progress, keep: unlessSent('progress', progress.itemKey) },
  { table: savedWords, keep: unlessSent('word', savedWords.id) },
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
  { table: syncRows, keep: () => sql`kind glob 'new *'` },
  { table: syncState, keep: () => sql`key in ('decision', 'claimed')` },
]

type Shelved = { id: number; tbl: string }

const nameOf = ({ id, tbl }: Shelved) => `${tbl}_${id}`

/** Whose `data` is empty stands for a table. */
const isTable = eq(accountShelf.data, '')

const shelved = (db: Db, owner: string, table: SQLiteTable): Shelved | undefined =>
  db
    .select()
    .from(accountShelf)
    .where(and(eq(accountShelf.owner, owner), eq(accountShelf.tbl, getTableName(table)), isTable))
    .get()

function enter(db: Db, owner: string, table: SQLiteTable): Shelved {
  const tbl = getTableName(table)
  const values = { owner, tbl, keep: 1, data: '' }
  return { id: db.insert(accountShelf).values(values).run().lastInsertRowId, tbl }
}

const remove = (db: Db, { id }: Shelved) =>
  db.delete(accountShelf).where(eq(accountShelf.id, id)).run()

type Made = { type: string; name: string; sql: string }

/** A table and its indexes, in SQLite's own words. */
const madeOf = (db: Db, name: string): Made[] =>
  db.all(sql`select type, name, sql from sqlite_schema
    where tbl_name = ${name} and sql is not null order by type desc, name`)

const bodyOf = ({ sql }: Made) => sql.slice(sql.indexOf('('))

/**
 * Makes an empty table like another one. No two indexes can have one name, so they are numbered, and an
 * update that changes one gives it a new name.
 */
function makeLike(db: Db, model: string, name: string, id: number): void {
  for (const made of madeOf(db, model)) {
    const body = sql.raw(bodyOf(made))
    const table = sql.identifier(name)
    const index = sql.identifier(`${made.name.replace(/_\d+$/, '')}_${id}`)
    if (made.type === 'table') db.run(sql`create table ${table} ${body}`)
    else db.run(sql`create index ${index} on ${table} ${body}`)
  }
}

/** Puts the rows of all tables on the owner's shelf. */
export function setAside(db: Db, owner: string, tables = TABLES): void {
  for (const { table, owned } of tables) {
    if (owned) {
      setRowsAside(db, owner, table, owned)
    } else if (db.get(sql`select 1 from ${table} limit 1`)) {
      const row = enter(db, owner, table)
      db.run(sql`alter table ${table} rename to ${sql.identifier(nameOf(row))}`)
      makeLike(db, nameOf(row), row.tbl, row.id)
    }
  }
}

/** Brings the owner's rows back from the shelf into tables that are empty. */
export function bringBack(db: Db, owner: string): void {
  for (const { table } of TABLES) {
    const row = shelved(db, owner, table)
    if (row) {
      bringTableBack(db, table, nameOf(row))
      remove(db, row)
    }
    bringRowsBack(db, owner, table)
  }
}

function bringTableBack(db: Db, table: SQLiteTable, aside: string): void {
  const [there, here] = [aside, getTableName(table)].map(name => madeOf(db, name).map(bodyOf))
  if (String(there) === String(here)) {
    db.run(sql`drop table ${table}`)
    db.run(sql`alter table ${sql.identifier(aside)} rename to ${table}`)
    return
  }
  // An update of the app has changed the table in the meantime.
  const shared = db.all<{ name: string }>(sql`
    select name from pragma_table_info(${aside})
    where name in (select name from pragma_table_info(${getTableName(table)}))`)
  const columns = list(shared.map(({ name }) => sql.identifier(name)))
  db.run(sql`
    insert into ${table} (${columns})
    select ${columns} from ${sql.identifier(aside)} order by rowid`)
  db.run(sql`drop table ${sql.identifier(aside)}`)
}

const list = (parts: SQLWrapper[]) => sql.join(parts, sql`, `)

function setRowsAside(db: Db, owner: string, table: SQLiteTable, owned: SQL): void {
  const pairs = Object.values(getTableColumns(table)).map(
    column => sql`${sql.raw(`'${column.name}'`)}, ${sql.identifier(column.name)}`,
  )
  db.run(sql`
    insert into account_shelf (owner, tbl, keep, data)
    select ${owner}, ${getTableName(table)}, 1, json_object(${list(pairs)})
    from ${table} where ${owned} order by rowid`)
  db.delete(table).where(owned).run()
}

function bringRowsBack(db: Db, owner: string, table: SQLiteTable): void {
  const ofTable = and(eq(accountShelf.owner, owner), eq(accountShelf.tbl, getTableName(table)))
  const columns = Object.values(getTableColumns(table))
  const values = columns.map(column => {
    const value = sql`json_extract(data, ${sql.raw(`'$.${column.name}'`)})`
    // A column that came with an update of the app while the row lay here.
    const isFilled = column.notNull && column.default !== undefined
    return isFilled ? sql`coalesce(${value}, ${column.default})` : value
  })
  // In SQLite's own form a row is parsed once and not for each column, which halves the time.
  db.run(sql`
    insert into ${table} (${list(columns.map(({ name }) => sql.identifier(name)))})
    with shelved as materialized
      (select id, jsonb(data) as data from account_shelf where ${ofTable})
    select ${list(values)} from shelved order by id`)
  db.delete(accountShelf).where(ofTable).run()
}

export const hasShelf = (db: Db, owner: string): boolean =>
  db.select().from(accountShelf).where(eq(accountShelf.owner, owner)).limit(1).get() !== undefined

/** The values of a column in the rows of all who are away. */
export function shelvedValues(db: Db, column: SQLiteColumn): string[] {
  const ofTable = and(
    eq(accountShelf.tbl, getTableName(column.table)),
    ne(accountShelf.owner, THROWN),
  )
  const tables = db.select().from(accountShelf).where(and(ofTable, isTable)).all()
  const value = sql<string>`json_extract(${accountShelf.data}, ${`$.${column.name}`})`
  return [
    db
      .select({ value })
      .from(accountShelf)
      .where(and(ofTable, not(isTable)))
      .all(),
    ...tables.map(row =>
      db.all<{ value: string }>(
        sql`select ${sql.identifier(column.name)} as value from ${sql.identifier(nameOf(row))}`,
      ),
    ),
  ].flatMap(rows => rows.map(row => row.value))
}

/** Empties all tables of their owner's rows, for good. */
export function throwAway(db: Db, owner: string): void {
  // Some translations are of what only this user has read. The others are asked for again.
  setAside(db, owner, [...TABLES, { table: translations }])
  const isTheirs = eq(accountShelf.owner, owner)
  db.update(accountShelf).set({ owner: THROWN }).where(and(isTheirs, isTable)).run()
  db.delete(accountShelf).where(isTheirs).run()
}

/**
 * Deletes what was thrown away, a little at each step, since there can be very much of it. Where the
 * app ends in the middle, the next run goes on.
 */
export function* deletion(db: Db): Generator<void> {
  for (;;) {
    const row = db.select().from(accountShelf).where(eq(accountShelf.owner, THROWN)).get()
    if (!row) return
    const table = sql.identifier(nameOf(row))
    const some = sql`select rowid from ${table} limit 100`
    while (db.run(sql`delete from ${table} where rowid in (${some})`).changes > 0) yield
    db.transaction(tx => {
      tx.run(sql`drop table ${table}`)
      remove(tx, row)
    })
  }
}

/** Throws away what the account or a feed can bring again. Tells whether there was any. */
export function thinShelf(db: Db, owner: string): boolean {
  const beside: Beside = table => {
    const row = shelved(db, owner, table)
    return row ? sql.identifier(nameOf(row)) : sql`(select * from ${table} where false)`
  }
  // An earlier version has put these there.
  const mayGo = and(eq(accountShelf.owner, owner), eq(accountShelf.keep, 0))
  let hasThrown = db.delete(accountShelf).where(mayGo).run().changes > 0
  for (const { table, keep } of TABLES) {
    const row = shelved(db, owner, table)
    if (!keep || !row) continue
    const all = sql.identifier(nameOf(row))
    const left = enter(db, owner, table)
    makeLike(db, nameOf(row), nameOf(left), left.id)
    db.run(sql`insert into ${sql.identifier(nameOf(left))} select * from ${all}
      where rowid in (select rowid from ${all} where ${keep(beside, owner)}) order by rowid`)
    db.update(accountShelf).set({ owner: THROWN }).where(eq(accountShelf.id, row.id)).run()
    hasThrown = true
  }
  return hasThrown
}

/** What lies beside the tables: the text of small files, and the owner's address. */
export type ShelvedFile = 'settings.json' | 'flows.json' | 'address'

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

/** Gives an account the shelf of the one that had its address before, if there is any. */
export function inheritShelf(db: Db, { id, email }: Owner): boolean {
  const isTheirs = and(eq(accountShelf.tbl, 'address'), eq(accountShelf.data, email))
  const before = db.select().from(accountShelf).where(isTheirs).get()
  if (!before) return false
  db.update(accountShelf).set({ owner: id }).where(eq(accountShelf.owner, before.owner)).run()
  return true
}
