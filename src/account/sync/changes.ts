import { and, eq, inArray, type SQL, sql } from 'drizzle-orm'
import { type Db, prepared } from '@/core/db/database'
import { isAmong } from '@/core/db/many-rows'
import { syncRows } from '@/core/db/schema'
import { parseJson } from '@/core/db/stored-json'
import { holdsSecret } from '@/core/net/has-secret'
import { KINDS, type Kind } from './local-rows'
import { firstValue, isMerged, mergeRow } from './merge'
import { remember } from './state'

// `sync_rows` holds for each synced row what the account has, as far as this device knows, and
// under "new …" what has yet to be sent. A change is found by comparing these with the user's
// tables, so nobody who writes there has to think of the sync, and what a crash left undone is
// found the next time. A deleted row has the value null. What has a time of 0 was here before the
// account was asked: other devices' changes are measured by it, but the account has yet to get it.
// So does what has a time below 0: the account had it at that time, and has gone back since. Under
// "tried …" lies what of a merged row is on its way there: the answer may get lost.

/** A row as the account service has it. */
export type AccountRow = { kind: string; key: string; value: unknown; at: number }
export type Change = { kind: Kind; key: string /** JSON */; value: string; at: number }

const unsent = (kind: Kind) => `new ${kind}`
const tried = (kind: Kind) => `tried ${kind}`
const statesOf = (kind: Kind) => [kind, unsent(kind), tried(kind)]
type SyncRow = typeof syncRows.$inferSelect
type Known = Map<string, SyncRow>

const putRow = prepared(db => {
  const [kind, key, value, at] = ['kind', 'key', 'value', 'at'].map(name => sql.placeholder(name))
  return db
    .insert(syncRows)
    .values({ kind, key, value, at } as unknown as typeof syncRows.$inferInsert)
    .onConflictDoUpdate({
      target: [syncRows.kind, syncRows.key],
      set: { value: sql`excluded.value`, at: sql`excluded.at` },
    })
    .prepare()
})

/** The local rows with these keys, or all. */
const among = (local: SQL, keys?: readonly string[]): SQL =>
  keys ? sql`select * from (${local}) where ${isAmong(sql`key`, keys)}` : local

/**
 * Finds what the user has changed since the last time, of these rows or of all. Whoever changes a
 * row after having seen another change of it comes later than that, whatever the clocks say.
 */
export function noteChanges(
  db: Db,
  kind: Kind,
  local: SQL,
  now: number,
  keys?: readonly string[],
): void {
  db.run(sql`
    insert into sync_rows (kind, key, value, at)
    with
      here as materialized (${among(local, keys)}),
      keys as (select key from here
        union select key from sync_rows where kind in (${kind}, ${unsent(kind)})
          and ${keys ? isAmong(sql`key`, keys) : sql`true`})
    select ${unsent(kind)}, keys.key, coalesce(here.value, 'null'),
      max(coalesce(here.at, ${now}), coalesce(sent.at, 0) + 1, coalesce(unsent.at, 0) + 1)
    from keys
    left join here on here.key = keys.key
    left join sync_rows as sent on sent.kind = ${kind} and sent.key = keys.key
    left join sync_rows as unsent on unsent.kind = ${unsent(kind)} and unsent.key = keys.key
    where coalesce(here.value, 'null')
      is not coalesce(unsent.value, iif(sent.at > 0, sent.value, null))
    on conflict (kind, key) do update set value = excluded.value, at = excluded.at`)
}

/** What has to be sent. What lies at an address that lets anybody in stays on the device. */
export function changesToSend(db: Db, kinds: readonly Kind[]): Change[] {
  return kinds.flatMap(kind =>
    db
      .select()
      .from(syncRows)
      .where(eq(syncRows.kind, unsent(kind)))
      .all()
      .filter(({ key, value }) => !holdsSecret(key) && (kind !== 'source' || !holdsSecret(value)))
      .map(row => ({ ...row, kind })),
  )
}

/** Notes what is about to be sent. */
export function noteTried(db: Db, changes: readonly Change[]): void {
  for (const { kind, key, value, at } of changes)
    if (isMerged(kind)) putRow(db).run({ kind: tried(kind), key, value, at })
}

/** Notes that the account has these changes. What has changed again since is still to be sent. */
export function noteSent(db: Db, changes: readonly Change[]): void {
  for (const { kind, key, value, at } of changes) {
    putRow(db).run({ kind, key, value, at })
    db.delete(syncRows)
      .where(
        and(
          inArray(syncRows.kind, [unsent(kind), tried(kind)]),
          eq(syncRows.key, key),
          eq(syncRows.at, at),
        ),
      )
      .run()
  }
}

/** When the account's row was changed, as far as this device knows; 0 when it knows of none. */
export function accountsTime(db: Db, { kind, key }: Change): number {
  const isRow = and(eq(syncRows.kind, kind), eq(syncRows.key, key))
  return Math.max(0, db.select().from(syncRows).where(isRow).get()?.at ?? 0)
}

/** Keeps what is here as the measure for the changes of other devices. */
export function noteFirst(db: Db, kind: Kind, key: string, value: object): void {
  db.insert(syncRows)
    .values({ kind, key, value: JSON.stringify(value), at: 0 })
    .onConflictDoNothing()
    .run()
}

/** What a row is to become here, and what the account has where that is something else. */
export type NewerRow = AccountRow & { account?: { value: string; at: number } }

/** What both had before `own` and `row`. */
function baseOf(kind: Kind, had: SyncRow | undefined, own: SyncRow, row: AccountRow): unknown {
  if (had && row.at >= -had.at) return parseJson(had.value)
  // An account that has gone back gives what came before the last that was known of it.
  return had && own.value === 'null' ? row.value : firstValue(kind, row.key)
}

/**
 * Those of the account's rows that this device has yet to take over: not what it sent itself, and
 * nothing older than what the user has done here since, unless the two can be merged.
 */
export function newerRows(db: Db, kind: Kind, rows: readonly AccountRow[]): NewerRow[] {
  const ofKind = rows.filter(row => row.kind === kind)
  const keys = ofKind.map(({ key }) => key)
  const known = db
    .select()
    .from(syncRows)
    .where(and(inArray(syncRows.kind, statesOf(kind)), isAmong(syncRows.key, keys)))
    .all()
  const find = (where: string): Known =>
    new Map(known.filter(row => row.kind === where).map(row => [row.key, row]))
  const [sent, waiting, underWay] = statesOf(kind).map(find) as [Known, Known, Known]
  return ofKind.flatMap((row): NewerRow | [] => {
    const [had, own] = [sent.get(row.key), waiting.get(row.key)]
    const account = { value: JSON.stringify(row.value), at: row.at }
    const isNews = had?.at !== account.at || had.value !== account.value
    if (!own) return isNews ? row : []
    if (!isMerged(kind)) {
      // At the same moment, a row counts more than its deletion.
      const isLater = row.at === own.at && (row.value !== null || own.value === 'null')
      return row.at > own.at || isLater ? row : []
    }
    if (!isNews) return []
    const base = baseOf(kind, had, own, row)
    const lastTried = underWay.get(row.key)
    const value = mergeRow(
      base,
      parseJson(own.value),
      row.value,
      own.at > row.at,
      lastTried ? parseJson(lastTried.value) : base,
    )
    if (JSON.stringify(value) === account.value) return row
    return { ...row, value, at: Math.max(own.at, row.at), account }
  })
}

/**
 * Notes that these rows were taken over. What counts is how they now stand on the device: a row
 * that this version can't read, or has no room for, must not look like one that the user deleted.
 * What a merge has kept of the device's own is a change that is still to be sent.
 */
export function noteTaken(db: Db, kind: Kind, local: SQL, rows: readonly NewerRow[]): void {
  const taken = JSON.stringify(rows.map(({ key, at, account }) => ({ key, at, ...account })))
  const keys = rows.map(({ key }) => key)
  db.run(sql`
    insert into sync_rows (kind, key, value, at)
    with here as materialized (${among(local, keys)})
    select ${kind}, json_extract(taken.value, '$.key'),
      coalesce(json_extract(taken.value, '$.value'), here.value, 'null'),
      json_extract(taken.value, '$.at')
    from json_each(${taken}) as taken
    left join here on here.key = json_extract(taken.value, '$.key')
    where true
    on conflict (kind, key) do update set value = excluded.value, at = excluded.at`)
  db.run(sql`
    delete from sync_rows
    where kind in (${unsent(kind)}, ${tried(kind)}) and ${isAmong(sql`key`, keys)}`)
}

/** Lets a kind's rows come from the account anew. */
export function forgetRows(db: Db, kind: Kind): void {
  db.delete(syncRows)
    .where(inArray(syncRows.kind, statesOf(kind)))
    .run()
  remember(db, 'cursor', 0)
}

/** Compares all rows anew with an account that has lost changes, and sends what it lacks. */
export function beginAnew(db: Db): void {
  for (const kind of KINDS) {
    // What has changed since is waiting already.
    db.run(sql`
      insert or ignore into sync_rows (kind, key, value, at)
      select ${unsent(kind)}, key, value, at from sync_rows where kind = ${kind}`)
    if (isMerged(kind)) db.run(sql`update sync_rows set at = -abs(at) where kind = ${kind}`)
    else db.delete(syncRows).where(eq(syncRows.kind, kind)).run()
  }
  remember(db, 'cursor', 0)
  remember(db, 'mark', null)
}

/** What the user would lose with this device's data although it belongs to the account. */
export const unsentCount = (db: Db, kinds: readonly Kind[]): number =>
  db.get<{ n: number }>(sql`
    select count(*) as n from sync_rows
    where value <> 'null' and ${inArray(syncRows.kind, kinds.map(unsent))}`).n
