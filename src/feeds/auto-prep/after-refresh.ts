import { listSourcePrefs } from '@/core/db/accessors/source-prefs'
import { db } from '@/core/db/open'
import { accessToken } from '@/core/gate/access-token'
import { logReason } from '@/core/net/net-error'
import { useSettings } from '@/core/settings/settings'
import { TRIAL } from '@/core/trial'
import { sendNote } from '../notifications/note'
import { noteNew } from '../notifications/note-new'
import { notifyPermitted } from '../notifications/permission'
import { type AutoPrep, createAutoPrep, type PrepWork } from './auto-prep'

// What follows every refresh: new items are announced, and the newest made ready.

let engine: AutoPrep = { tick: async () => {}, afterDownload: async () => {} }

/** The app's one engine. It prepares nothing before `installPrepWork`. */
export const autoPrep = (): AutoPrep => engine

/**
 * The downloader, the transcriber and the article reader are handed in when the app starts: the first
 * page does without them.
 */
export function installPrepWork(work: PrepWork): void {
  engine = createAutoPrep({
    ...work,
    db: () => db,
    settings: () => useSettings.getState().s,
    prefs: () => listSourcePrefs(db),
    canTranscribe: async () => TRIAL.fastTranscribe && (await accessToken()) !== null,
  })
}

/** Resolves with the notices that were sent; none are while the app is in the foreground. */
export const noteNewNow = (foreground: boolean) =>
  noteNew({ db: () => db, permitted: notifyPermitted, send: sendNote }, { foreground })

/** Starts both and waits for neither. */
export function afterRefresh({ foreground } = { foreground: true }): void {
  noteNewNow(foreground).catch(error =>
    console.warn('[Tavolin] 新内容提醒没做成：', logReason(error)),
  )
  autoPrep()
    .tick()
    .catch(error => console.warn('[Tavolin] 自动准备没做成：', logReason(error)))
}
