import { createContext, useContext } from 'react'
import { useFollowed } from '../state/followed'
import { onTableChange } from './open'

/** How long changes are gathered before anyone is told. */
export const LIVE_BATCH_MS = 100

/** How many batches have changed a table. */
const changeCounts = new Map<string, number>()
const changedTables = new Set<string>()
const followers = new Set<() => void>()
let stopListening: (() => void) | undefined
/** What was written while nobody listened is unknown, so each new start counts as a change. */
let startCount = 0

/** A number that has grown whenever one of the tables may have changed. */
const versionOf = (tables: readonly string[]) =>
  tables.reduce((sum, table) => sum + (changeCounts.get(table) ?? 0), startCount)

function noteChange(table: string) {
  if (changedTables.size === 0) setTimeout(flush, LIVE_BATCH_MS)
  changedTables.add(table)
}

function flush() {
  for (const table of changedTables) changeCounts.set(table, (changeCounts.get(table) ?? 0) + 1)
  changedTables.clear()
  for (const follower of [...followers]) {
    try {
      follower()
    } catch (error) {
      console.warn('[Tavolin] 数据变动后的更新没做完：', error)
    }
  }
}

/** Tells everybody at once of what the user has just changed, and is looking at. */
export function tellNow(table: string): void {
  changedTables.add(table)
  flush()
}

/** Tells everybody that other tables have taken the place of all. */
export function tellOfAll(): void {
  startCount += 1
  flush()
}

function subscribe(follower: () => void): () => void {
  if (!stopListening) {
    stopListening = onTableChange(noteChange)
    startCount += 1
  }
  followers.add(follower)
  return () => {
    followers.delete(follower)
    if (followers.size > 0) return
    stopListening?.()
    stopListening = undefined
  }
}

/** Calls back after each batch that changed one of the tables. Returns the way to stop. */
export function onTablesChange(tables: readonly string[], callback: () => void): () => void {
  let seen: number
  const unsubscribe = subscribe(() => {
    const version = versionOf(tables)
    if (version === seen) return
    seen = version
    callback()
  })
  seen = versionOf(tables)
  return unsubscribe
}

/** False below a page that lies under another one. Such a page follows again once it is seen. */
export const PageOnShow = createContext(true)

const followNothing = () => () => {}

/** Draws the screen again whenever one of the tables has changed. */
export const useTablesVersion = (tables: readonly string[]): number =>
  useFollowed(useContext(PageOnShow) ? subscribe : followNothing, () => versionOf(tables))
