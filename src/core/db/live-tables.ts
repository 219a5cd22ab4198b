import { createContext, useContext } from 'react'
import { useDeferrableStore } from '../state/external-store'
import { onTableChange } from './open'

/** Changes are collected this long before subscribers are notified. */
export const LIVE_BATCH_MS = 100

/** Number of batches that have changed each table. */
const changeCounts = new Map<string, number>()
const changedTables = new Set<string>()
const followers = new Set<() => void>()
let stopListening: (() => void) | undefined
/**
 * Changes made without any subscriber are missed, so each new start counts as a change of all
 * tables.
 */
let startCount = 0

/** Grows whenever one of the tables may have changed. */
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

/** Notifies all subscribers at once, for a change that the user is looking at. */
export function notifyTable(table: string): void {
  changedTables.add(table)
  flush()
}

/** Notifies all subscribers that every table has been replaced. */
export function notifyAllTables(): void {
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

/**
 * Calls back after each batch that changed one of the tables. Returns the function that stops it.
 */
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

/**
 * False for components of a page that is covered by another. They catch up when it is visible
 * again.
 */
export const PageVisible = createContext(true)

const followNothing = () => () => {}

/** Re-renders the component whenever one of the tables has changed. */
export const useTablesVersion = (tables: readonly string[]): number =>
  useDeferrableStore(useContext(PageVisible) ? subscribe : followNothing, () => versionOf(tables))
