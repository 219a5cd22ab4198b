import { kvGet, kvSet } from '@/core/db/accessors/kv'
import type { Db } from '@/core/db/database'
import type { SourceKey } from '@/core/db/keys'
import type { AccountStatus } from '@/core/gate/account-state'
import { dataOwner, GUEST, NOBODY } from '@/core/gate/data-owner'
import { logReason } from '@/core/net/net-error'
import type { FlowsValue } from '@/core/settings/flow-store'
import type { Settings } from '@/core/settings/settings'
import { pause } from '@/platform/pause'
import { queue } from '@/platform/queue'
import type { SecureStore } from '@/platform/secure-store/types'
import { deleteThrown, filesInPlace, handOver, waitingFiles } from './data/hand-over'
import {
  createDevices,
  deviceId,
  forgetDeviceId,
  forgetDeviceNotice,
  type TurnedAway,
} from './devices'
import { type Service, ServiceError } from './service'
import { AccountChanged, createSession, type SignInMethod, userIdOf } from './session'
import { singleRun } from './single-run'
import { saveChangedSettings, storedSettings } from './sync/setting-rows'
import { remember } from './sync/state'
import { createSync, type SyncStatus } from './sync/sync'

const INSTALLED_KEY = 'account.installed'
const EVER_KEY = 'account.everSignedIn'
/** Who wants to sign out and leave nothing here; set until that is done or taken back. */
const LEAVING_KEY = 'account.leaving'
/** Whose data is being cleared from the device; set until their rows are gone. */
const WIPE_KEY = 'account.wipe'
/** Whose account the service was asked to delete; set until it is known what became of that. */
const DELETED_KEY = 'account.deleted'

/** How long a sign-out may wait for the last sync, and for the service to hear of it. */
const LAST_SYNC_MS = 10_000
const FAREWELL_MS = 3000

const NO_ACCOUNT = { email: null, userId: null, method: null, problem: null }

/** A record that a store shows and a small file keeps. */
export type KeptRecord<T> = {
  get(): T
  show(value: T): void
  /** Resolves once what the store shows is in the file. */
  save(): Promise<void>
}

export type AccountParts = {
  db: Db
  service: Service
  secureStore: SecureStore
  deviceName: string
  now(): number
  settings: KeptRecord<Settings>
  flows: KeptRecord<FlowsValue>
  /** Resolves once the tables would survive the end of the process. */
  tablesSaved(): Promise<void>
  publish(status: AccountStatus): void
  publishSync(status: SyncStatus, linesOn: boolean): void
  /** Subscriptions have come from another device, and have no items yet; others were ended there. */
  onSources(ended: readonly SourceKey[]): void
  /** The tables have come to hold another owner's data. */
  onOwnerChange(): void
  onTurnedAway(reason: TurnedAway): void
  /** The service knows this device as one of the account's. */
  onCheckedIn(accessToken: string): void
  /** Deletes the files of the owner, whose rows are still in the tables. */
  removeFiles(owner: string): Promise<void>
  /** Leaves nothing of deleted rows on the disk. */
  compactTables(): Promise<void>
  /** Asks whether to go on although this many rows would be lost. */
  askToLose(count: number): Promise<boolean>
}

export type Account = ReturnType<typeof createAccount>

/** Everything between the signed-in user, their data on this device and the account service. */
export function createAccount(parts: AccountParts) {
  const { db, service, settings, flows, now } = parts
  let isApart = false
  /** What clears a user's data ends before anybody else can sign in. */
  const inTurn = queue()

  const session = createSession({
    service,
    store: parts.secureStore,
    now,
    onChange: settle,
    onTurnedAway: () => void checking.run('again'),
  })
  const devices = createDevices(db, session, parts.deviceName, () => checking.idle())
  const sync = createSync({
    db,
    session,
    now,
    settings: { get: settings.get, take: takeSettings },
    flows: {
      get: flows.get,
      put(value) {
        flows.show(value)
        return flows.save()
      },
      keep: flows.save,
    },
    publish: parts.publishSync,
    onSources: parts.onSources,
  })

  function takeSettings(taken: Partial<Settings>) {
    const before = settings.get()
    const next: Settings = { ...before, ...taken, transcribe: 'cloud' }
    if (JSON.stringify(next) === JSON.stringify(before)) return
    settings.show(next)
    saveOrWarn(settings)
  }

  const saveOrWarn = (record: KeptRecord<Settings>) =>
    void record
      .save()
      .catch(error => console.warn('[Tavolin] 设置没写进 settings.json：', logReason(error)))

  function statusNow(): AccountStatus {
    const who = session.who()
    const isLeaving = [LEAVING_KEY, WIPE_KEY].some(key => who && kvGet(db, key) === who.userId)
    if (who && isTheirs(who.userId) && !isLeaving)
      return { ...who, status: who.problem ? 'signedOut' : 'signedIn' }
    const status = kvGet(db, EVER_KEY) === true ? 'signedOut' : 'neverSignedIn'
    return { status, ...NO_ACCOUNT }
  }

  /** Nobody gets to see data that couldn't be made theirs. */
  const isTheirs = (userId: string) => !isApart || dataOwner(db).id === userId

  const isOwnData = () => dataOwner(db).id === session.who()?.userId

  /** Brings the data and what screens know in line with who is signed in. */
  function settle() {
    checking.forget()
    if (isApart) {
      try {
        keepApart()
      } catch (error) {
        console.warn('[Tavolin] 学习数据没切换成：', logReason(error))
      }
    }
    show()
    sync.show()
  }

  /** Whatever fails here, the gate stays closed. */
  function show() {
    try {
      const status = statusNow()
      if (status.status === 'signedIn' && kvGet(db, EVER_KEY) !== true) kvSet(db, EVER_KEY, true)
      parts.publish(status)
    } catch (error) {
      console.warn('[Tavolin] 登录状态没恢复成：', logReason(error))
      parts.publish({ status: 'signedOut', ...NO_ACCOUNT })
    }
  }

  function keepApart() {
    const who = session.who()
    const before = dataOwner(db).id
    const to = who ? { id: who.userId, email: who.email } : NOBODY
    const wipe = kvGet(db, WIPE_KEY) === before && before !== to.id
    const files = { settings: settings.get(), flows: flows.get() }
    db.transaction(tx => {
      handOver(tx, to, files, now(), { wipe })
      if (wipe) kvSet(tx, WIPE_KEY, null)
    })
    void deleting.run()
    if (before === to.id) return
    void takeFiles()
    parts.onOwnerChange()
  }

  /** Puts the owner's settings and flows in place. After a crash it is done again. */
  async function takeFiles() {
    const files = waitingFiles(db)
    if (!files) return
    const owner = dataOwner(db).id
    settings.show(files.settings)
    flows.show(files.flows)
    try {
      // In this order, or a crash could leave one owner's files beside another's tables.
      await parts.tablesSaved()
      await Promise.all([settings.save(), flows.save()])
      if (dataOwner(db).id === owner) filesInPlace(db, owner)
    } catch (error) {
      console.warn('[Tavolin] 这个账号的设置没存上：', logReason(error))
    }
  }

  const checking = singleRun(async (how: 'afterSignIn' | 'again') => {
    const userId = session.who()?.userId
    try {
      const reason = await devices.checkIn(how)
      if (reason) {
        const lastToken = await inTurn(async () =>
          session.who()?.userId === userId ? session.close() : null,
        )
        if (!lastToken) return
        await sayGoodbye(lastToken)
        parts.onTurnedAway(reason)
        return
      }
      const token = await session.token()
      if (token) parts.onCheckedIn(token)
    } catch (error) {
      if (!(error instanceof AccountChanged))
        console.warn('[Tavolin] 设备没登记上：', logReason(error))
    }
  })

  const leave = async () => sayGoodbye(await session.close())

  /** What the service hears of it, and whether, doesn't matter to the user. */
  async function sayGoodbye(lastToken: () => Promise<string | null>) {
    try {
      const token = await lastToken()
      if (!token) return
      const call = { token, timeoutMs: FAREWELL_MS }
      const body = { device_id: deviceId(db) }
      await service.call('POST', '/rest/v1/rpc/unregister_device', { ...call, body })
      await service.call('POST', '/auth/v1/logout?scope=local', call)
    } catch (error) {
      console.warn('[Tavolin] 服务器不知道这台设备退出了：', logReason(error))
    }
  }

  /** Signs the owner of the tables out, and deletes all that the device has of them. */
  async function clearOwner() {
    const owner = dataOwner(db).id
    db.transaction(tx => {
      kvSet(tx, WIPE_KEY, owner)
      kvSet(tx, LEAVING_KEY, null)
      kvSet(tx, DELETED_KEY, null)
    })
    await parts
      .removeFiles(owner)
      .catch(error => console.warn('[Tavolin] 有文件没删掉：', logReason(error)))
    // The rows go with the change of the account.
    return session.close()
  }

  /** Sends the account what it lacks, and clears the device unless the user would rather stay. */
  async function leaveNothing() {
    const lastToken = await inTurn(async () => {
      await Promise.race([sync.syncAnew(), pause(LAST_SYNC_MS)])
      const unsent = sync.unsent()
      if (unsent === 0 || (await parts.askToLose(unsent))) return clearOwner()
      kvSet(db, LEAVING_KEY, null)
      return null
    })
    if (!lastToken) return show()
    await Promise.all([sayGoodbye(lastToken), deleting.run()])
  }

  /** Nobody waits for it but who is told that everything is gone. */
  const deleting = singleRun(() =>
    deleteThrown(db, parts.compactTables).catch(error =>
      console.warn('[Tavolin] 清掉的数据没从磁盘上删完：', logReason(error)),
    ),
  )

  /** The app may have ended, or lost its way to the service, before it heard of a deletion. */
  function isDeleted() {
    const who = session.who()
    return who?.problem === 'expired' && kvGet(db, DELETED_KEY) === who.userId
  }

  async function finishDeletion() {
    if (isDeleted()) await clearOwner()
  }

  return {
    session,
    sync,
    devices,
    checkIn: checking.run,

    /** Says who is signed in, from what `session.load` has read. */
    restore(): void {
      try {
        if (kvGet(db, INSTALLED_KEY) === null) {
          kvSet(db, INSTALLED_KEY, true)
          // Some phones keep secrets when an app is deleted.
          void session.close()
        }
        // Tables that were copied from another phone come without its secrets. With its id, the two
        // would sign each other out.
        if (!session.who() && dataOwner(db).id !== GUEST) {
          forgetDeviceId(db)
          remember(db, 'mark', null)
        }
      } catch (error) {
        console.warn('[Tavolin] 上一次安装留下的登录没清掉：', logReason(error))
      }
      show()
    },

    /** From now on the tables hold the data of whoever is signed in. */
    startApart(): void {
      isApart = true
      // First what a crash has left to do for the owner of the tables.
      void takeFiles()
      const owner = dataOwner(db).id
      if (kvGet(db, WIPE_KEY) === owner) void inTurn(clearOwner).then(sayGoodbye)
      else {
        settle()
        if (kvGet(db, LEAVING_KEY) === owner) void leaveNothing()
      }
    },

    /** Has the service confirm the session, and tells whether somebody is signed in. */
    async recheck(): Promise<boolean> {
      try {
        await session.confirm()
        if (kvGet(db, DELETED_KEY) !== null) kvSet(db, DELETED_KEY, null)
      } finally {
        await inTurn(finishDeletion)
        // Without a word from the service an account counts for a while only.
        show()
      }
      return statusNow().status === 'signedIn'
    },

    /** `isFlowsFileLost` after a start at which there was no file of flows. */
    startSync(isFlowsFileLost: boolean): void {
      if (!isOwnData()) return
      if (!waitingFiles(db)) {
        if (isFlowsFileLost) sync.recoverFlows()
        // The app may have ended between writing the rows and writing the file.
        takeSettings(storedSettings(db, settings.get()))
      }
      void sync.syncNow()
    },

    /** Notes for the sync what the user has set. */
    settingsChanged(patch: Partial<Settings>): void {
      // Until `startApart` has run, these may still be the settings of somebody else.
      const areTheirs = isApart || waitingFiles(db) === null
      if (isOwnData() && areTheirs) saveChangedSettings(db, settings.get(), patch, now())
    },

    /** Takes over a successful sign-in. False when the data couldn't be made the user's. */
    async enter(reply: unknown, method: SignInMethod): Promise<boolean> {
      await inTurn(async () => {
        // Whoever comes back has thought better of it.
        if (kvGet(db, LEAVING_KEY) !== null) kvSet(db, LEAVING_KEY, null)
        // An account that is still there was not deleted.
        if (userIdOf(reply) !== session.who()?.userId) await finishDeletion()
        await session.open(reply, method)
      })
      const who = session.who()
      if (who && !isTheirs(who.userId)) {
        await leave()
        return false
      }
      void checking.run('afterSignIn').then(sync.syncNow)
      return true
    },

    /** Signs out, unless the user would rather keep what the account doesn't have yet. */
    async signOut(wipe: boolean): Promise<void> {
      forgetDeviceNotice(db)
      if (!wipe || !isOwnData()) return leave()
      kvSet(db, LEAVING_KEY, dataOwner(db).id)
      return leaveNothing()
    },

    /** Deletes the account in the service, and then all that the device has of it. */
    async deleteAccount(): Promise<void> {
      await inTurn(async () => {
        const before = kvGet(db, DELETED_KEY)
        kvSet(db, DELETED_KEY, session.who()?.userId ?? null)
        try {
          await session.request('POST', '/rest/v1/rpc/delete_account', { body: {} })
        } catch (error) {
          const isRefused = error instanceof ServiceError && error.kind === 'refused'
          if (isRefused) kvSet(db, DELETED_KEY, before)
          // It may have been done the last time, and the answer lost.
          if (!isDeleted()) throw error
        }
        await clearOwner()
      })
      await deleting.run()
    },

    /** For what the shelves of others have lost. */
    deleteThrown: deleting.run,
  }
}
