import { useEffect, useLayoutEffect, useState } from 'react'
import { parseJson } from '@/core/db/stored-json'
import { tabStorage } from './tab-storage'

// A page that is reloaded is opened again, and what the user was doing on it goes on. A phone app is
// never reloaded.

const keyOf = (name: string) => `tavolin.kept.${name}`

/** Who came by a link or typed an address wants what that one shows. */
function cameByAddress(): boolean {
  const [visit] = globalThis.performance?.getEntriesByType?.('navigation') ?? []
  return (visit as PerformanceNavigationTiming | undefined)?.type === 'navigate'
}

/** What an open page had kept under the name when it was reloaded; null when it wasn't. */
export function keptOverReload<T>(name: string): T | null {
  const kept = cameByAddress() ? null : tabStorage()?.getItem(keyOf(name))
  return (parseJson(kept ?? 'null') as T | undefined) ?? null
}

/** A state that a reload leaves as it was. */
export function useStateOverReload<T>(name: string, first: () => T) {
  const state = useState<T>(() => keptOverReload<T>(name) ?? first())
  useKeepOverReload(name, state[0])
  return state
}

/** Keeps a value for as long as the page is open. */
export function useKeepOverReload(name: string | null, value: unknown): void {
  const text = JSON.stringify(value)
  // What can be seen is kept already.
  useLayoutEffect(() => {
    if (name === null) return
    try {
      tabStorage()?.setItem(keyOf(name), text)
    } catch (error) {
      console.warn('[Tavolin] 这一页做到哪里没记上：', error)
    }
  }, [name, text])
  useEffect(() => {
    if (name !== null) return () => tabStorage()?.removeItem(keyOf(name))
  }, [name])
}
