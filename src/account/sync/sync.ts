import { eq } from 'drizzle-orm'
import { getSource, listSources } from '@/core/db/accessors/sources'
import type { Db } from '@/core/db/database'
import type { SourceKey } from '@/core/db/keys'
import { syncRows } from '@/core/db/schema'
import { dataOwner, NotOwner, ownersTransaction } from '@/core/gate/data-owner'
import { logReason } from '@/core/net/net-error'
import type { FlowsValue } from '@/core/settings/flow-store'
import type { Settings } from '@/core/settings/settings'
import { failureText } from '../messages'
import { ServiceError } from '../service'
import { AccountChanged, type Session } from '../session'
import { singleRun } from '../single-run'
import { type AccountItem, createAccountRows, nameOf, type SentChange } from './account-rows'
import {
  beginAnew,
  type Change,
  changesToSend,
  forgetRows,
  newerRows,
  noteChanges,
  noteSent,
  noteTaken,
  noteTried,
  unsentCount,
} from './changes'
import { KINDS, type Kind, LEARNING, localRows } from './local-rows'
import { createMark, isMark } from './mark'
import { isMerged } from './merge'
import { addMissingSettings, storedSettings } from './setting-rows'
import { recall, remember, type SyncMemory } from './state'
import { inOwnOrder, PUT, withFlows } from './take-rows'

export type SyncStatus = {
  state: 'off' | 'syncing' | 'ok' | 'error' | 'needs-merge' | 'paused'
  /** ms since the epoch */
  lastSyncedAt: number | null
  /** Why it failed. */
  message?: string
  /** How much was on the device before the account came. */
  localCount?: number
}

export type SyncParts = {
  db: Db
  session: Session
  now(): number
  settings: {
    get(): Settings
    /** Puts settings of the account in place, and keeps them. */
    take(settings: Partial<Settings>): void
  }
  flows: {
    get(): FlowsValue
    /** Puts flows in place; resolves once they are kept. */
    put(flows: FlowsValue): Promise<void>
    /** Resolves once the flows are kept as they are. */
    keep(): Promise<void>
  }
  publish(status: SyncStatus, linesOn: boolean): void
  /** Subscriptions have come from another device, and have no items yet; others were ended there. */
  onSources(ended: readonly SourceKey[]): void
}

const PAGE_ROWS = 500
const SEND_ROWS = 200
/** Of JSON; the service reads no more than a megabyte at once. */
const SEND_CHARS = 250_000
const RETRY_MS = 5000
const RETRY_MAX_MS = 30 * 60_000
/** How often another device may get in between before it is left to the next sync. */
const MAX_ROUNDS = 5

/** Brings the device's data and the account's to the same state. */
export function createSync(parts: SyncParts) {
  const { db, session, now, settings, flows } = parts
  const account = createAccountRows(db, session)
  const mark = createMark(db, account)
  const running = singleRun(run)
  /** The one that is under way may have begun before the last changes. */
  const syncAnew = () => running.idle().then(() => running.run())
  let timer: ReturnType<typeof setTimeout> | undefined
  let dueAt = Number.POSITIVE_INFINITY
  let failures = 0
  /** What the service won't take, by when it was changed: until the next change it isn't sent. */
  const refused = new Map<string, number>()
  const isRefused = (change: Change) => refused.get(nameOf(change)) === change.at

  /** The signed-in user, if the data on the device is theirs. */
  function ownerNow(): string | null {
    const who = session.who()
    return who && who.problem !== 'expired' && dataOwner(db).id === who.userId ? who.userId : null
  }

  const linesOn = () => recall(db, 'lines')?.on ?? false

  function publish(state: SyncStatus['state'], more: Partial<SyncStatus> = {}) {
    parts.publish({ state, lastSyncedAt: recall(db, 'lastSyncedAt'), ...more }, linesOn())
  }

  /** Of all rows, or of those that the account has sent. */
  function note(tx: Db, kinds: readonly Kind[], rows?: readonly AccountItem[]) {
    if (kinds.includes('setting')) addMissingSettings(tx, settings.get())
    for (const kind of kinds) {
      const keys = rows?.filter(row => row.kind === kind).map(({ key }) => key)
      noteChanges(tx, kind, localRows(kind, flows.get()), now(), keys)
    }
  }

  /** What the account has yet to get. */
  const changesOf = (owner: string, kinds: readonly Kind[]): Change[] =>
    ownersTransaction(db, owner, tx => {
      note(tx, kinds)
      return changesToSend(tx, kinds).filter(change => !isRefused(change))
    })

  /** Which rows may travel, and what the user has to be asked or told about the others. */
  function scope(owner: string): {
    kinds: readonly Kind[]
    hold?: Omit<SyncStatus, 'lastSyncedAt'>
  } {
    return ownersTransaction(db, owner, tx => {
      if (recall(tx, 'decision') === 'paused')
        return { kinds: ['setting'], hold: { state: 'paused' } }
      const kinds = linesOn() ? KINDS : KINDS.filter(kind => kind !== 'line')
      if (!recall(tx, 'claimed')) return { kinds }
      note(tx, LEARNING)
      const localCount = unsentCount(tx, LEARNING)
      if (localCount > 0) return { kinds: ['setting'], hold: { state: 'needs-merge', localCount } }
      remember(tx, 'claimed', false)
      return { kinds }
    })
  }

  async function take(owner: string, all: readonly Kind[], rows: AccountItem[], cursor?: number) {
    if (rows.length === 0) return
    const left = await mark.after(rows, now())
    const kinds = all.filter(kind => rows.some(row => row.kind === kind))
    const sourcesBefore = kinds.includes('source') ? listSources(db) : []
    const newFlows = ownersTransaction(db, owner, tx => {
      if (!kinds.includes('flow')) return []
      note(tx, ['flow'], rows)
      return newerRows(tx, 'flow', rows)
    })
    // Kept before the tables say so: after a crash, flows that are missing here but known to the
    // tables would look deleted.
    if (newFlows.length > 0) await flows.put(withFlows(flows.get(), newFlows))
    ownersTransaction(db, owner, tx => {
      note(tx, kinds, rows)
      for (const kind of kinds) {
        const newer = newerRows(tx, kind, rows)
        if (newer.length === 0) continue
        if (kind !== 'flow') for (const row of newer) PUT[kind](tx, row)
        noteTaken(tx, kind, localRows(kind, flows.get()), newer)
      }
      if (cursor !== undefined) remember(tx, 'cursor', cursor)
      remember(tx, 'mark', left)
    })
    if (kinds.includes('source')) {
      const ended = sourcesBefore.map(({ key }) => key).filter(key => !getSource(db, key))
      parts.onSources(ended)
    }
    if (kinds.includes('setting')) settings.take(storedSettings(db, settings.get()))
  }

  async function pull(owner: string, kinds: readonly Kind[], isWhole: boolean) {
    let after = recall(db, 'cursor') ?? 0
    for (;;) {
      const filter = isWhole ? `rev=gt.${after}` : 'kind=eq.setting'
      const query = `order=rev.asc&limit=${PAGE_ROWS}&${filter}`
      const reply = await account.findMany(query)
      const last = reply.at(-1)?.rev ?? after
      if (isWhole && reply.length > 0 && last <= after) throw new ServiceError('unavailable', 200)
      // Another device's mark is no news: answered with an own one, it would go on for ever.
      const rows = reply.filter(row => !isMark(row)).map(inOwnOrder)
      await take(owner, kinds, rows, isWhole ? rows.at(-1)?.rev : undefined)
      if (!isWhole || reply.length < PAGE_ROWS) return
      after = last
    }
  }

  /** Whether the account had newer changes to some rows than this device. */
  async function push(owner: string, kinds: readonly Kind[]): Promise<boolean> {
    await flows.keep()
    let isBehind = false
    for (const part of inParts(changesOf(owner, kinds))) {
      ownersTransaction(db, owner, tx => noteTried(tx, part))
      const accepted = await send(part)
      if (accepted.length > 0) {
        const left = await mark.after(accepted, now())
        ownersTransaction(db, owner, tx => {
          noteSent(tx, accepted)
          remember(tx, 'mark', left)
        })
      }
      if (accepted.length < part.filter(change => !isRefused(change)).length) isBehind = true
    }
    return isBehind
  }

  async function send(changes: readonly Change[]): Promise<SentChange[]> {
    try {
      return await account.send(changes)
    } catch (error) {
      if (!isBadRow(error)) throw error
      // One row that the service won't take must not hold up the others.
      const half = Math.ceil(changes.length / 2)
      if (half === changes.length) {
        for (const change of changes) {
          console.warn('[Tavolin] 这条数据服务器不收：', change.kind, logReason(error))
          refused.set(nameOf(change), change.at)
        }
        return []
      }
      return [...(await send(changes.slice(0, half))), ...(await send(changes.slice(half)))]
    }
  }

  /** Follows the account's switch for the lines of videos. */
  async function followLinesSwitch(owner: string) {
    const lines = await account.linesSwitch()
    const before = recall(db, 'lines')
    // The account has lost it.
    if (before && (lines?.at ?? 0) < before.at) return account.setLinesSwitch(before)
    if (!lines || lines.at <= (before?.at ?? 0)) return
    if (!lines.on) await account.dropLines()
    ownersTransaction(db, owner, tx => {
      remember(tx, 'lines', lines)
      if (lines.on === (before?.on ?? false)) return
      forgetRows(tx, 'line')
      if (!lines.on) tx.delete(syncRows).where(eq(syncRows.kind, 'elsewhere')).run()
    })
  }

  async function run() {
    try {
      const owner = ownerNow()
      if (!owner) return
      publish('syncing')
      // A deletion counts from when it is noted, and the service may be out of reach for weeks.
      if (failures > 0) changesOf(owner, scope(owner).kinds)
      if (await mark.hasGoneBack()) ownersTransaction(db, owner, beginAnew)
      await followLinesSwitch(owner)
      const { kinds, hold } = scope(owner)
      let rounds = 0
      do {
        if (++rounds > MAX_ROUNDS) throw new ServiceError('unavailable', 409)
        await pull(owner, kinds, !hold)
      } while (await push(owner, kinds))
      const last = await mark.after([{ rev: recall(db, 'cursor') ?? 0 }], now())
      const left = ownersTransaction(db, owner, tx => {
        remember(tx, 'mark', last)
        const count = changesToSend(tx, kinds).filter(isRefused).length
        if (!hold && count === 0) remember(tx, 'lastSyncedAt', now())
        return count
      })
      failures = 0
      if (hold) publish(hold.state, hold)
      else if (left === 0) publish('ok')
      else publish('error', { message: `有 ${left} 条数据账号服务没有收下，其余的已经同步` })
    } catch (error) {
      if (error instanceof AccountChanged || error instanceof NotOwner) return
      failures++
      console.warn('[Tavolin] 同步没做成：', logReason(error))
      publish('error', { message: failureText(error) })
      schedule(Math.min(RETRY_MS * 2 ** (failures - 1), RETRY_MAX_MS))
    }
  }

  /** Runs at this time, or earlier when somebody was sooner. */
  function schedule(delayMs: number) {
    const at = now() + delayMs
    if (at >= dueAt) return
    clearTimeout(timer)
    dueAt = at
    timer = setTimeout(() => {
      dueAt = Number.POSITIVE_INFINITY
      void syncAnew()
    }, delayMs)
  }

  /** How many rows are on this device only although they belong to the account. */
  const unsent = (): number =>
    db.transaction(tx => {
      const kinds = KINDS.filter(kind => kind !== 'line')
      note(tx, kinds)
      return unsentCount(tx, kinds)
    })

  return {
    /** Never fails: the status says what became of it, and it tries again by itself. */
    syncNow: (): Promise<void> => running.run(),
    /** The same, with all that was changed until now. */
    syncAnew,
    /** After a change of the user's data. While the service can't be reached, the retry will do. */
    request(delayMs: number): void {
      if (failures === 0 && ownerNow()) schedule(delayMs)
    },
    /** Shows how things stand for whoever is signed in now. */
    show(): void {
      running.forget()
      clearTimeout(timer)
      dueAt = Number.POSITIVE_INFINITY
      failures = 0
      refused.clear()
      publish('off')
    },
    /** Answers whether to merge what was on the device before the account. */
    async decide(decision: SyncMemory['decision']): Promise<void> {
      const owner = ownerNow()
      if (!owner) return
      ownersTransaction(db, owner, tx => {
        remember(tx, 'decision', decision)
        remember(tx, 'claimed', false)
      })
      running.forget()
      await running.run()
    },
    /** Moves the account's switch for the lines of videos. Gives the text of a failure. */
    async setLines(on: boolean): Promise<string | null> {
      const owner = ownerNow()
      if (!owner) return '请先登录'
      try {
        const at = Math.max(now(), (recall(db, 'lines')?.at ?? 0) + 1)
        await account.setLinesSwitch({ on, at })
        await followLinesSwitch(owner)
        running.forget()
        await running.run()
        return null
      } catch (error) {
        return error instanceof ServiceError
          ? failureText(error)
          : '同步服务暂时没有回应，请稍后再试'
      }
    },
    unsent,
    /** When the app goes to rest. The user may go on with another device. */
    sendUnsent(): void {
      const owner = ownerNow()
      const hasChanges = owner && changesOf(owner, scope(owner).kinds).length > 0
      if (hasChanges && failures === 0) void syncAnew()
    },
    /** After a start without the flows' file: the account still has them. */
    recoverFlows(): void {
      const isKnown = db.select().from(syncRows).where(eq(syncRows.kind, 'flow')).limit(1).get()
      if (isKnown) forgetRows(db, 'flow')
    },
  }
}

/** Rows that are to be merged go alone. */
function* inParts(changes: readonly Change[]): Generator<Change[]> {
  let part: Change[] = []
  let chars = 0
  for (const change of changes) {
    const isFull = part.length === SEND_ROWS || chars + change.value.length > SEND_CHARS
    if (part.length > 0 && (isFull || isMerged(change.kind) || isMerged(part[0]!.kind))) {
      yield part
      part = []
      chars = 0
    }
    part.push(change)
    chars += change.value.length
  }
  if (part.length > 0) yield part
}

const isBadRow = (error: unknown) =>
  error instanceof ServiceError &&
  error.kind === 'refused' &&
  [400, 409, 413, 422].includes(error.status)
