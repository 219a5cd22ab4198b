import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { TranscriptLineRow } from './lines'

// The list knows its rows by their places only. Each row asks for its own line, so that a step to
// the next line draws the two rows anew that it changes.

type RowsStore = {
  get(): readonly TranscriptLineRow[]
  subscribe(listener: () => void): () => void
}

export const RowsStoreContext = createContext<RowsStore>({
  get: () => [],
  subscribe: () => () => {},
})

/** Keeps the rows for the list inside. */
export function useRowsStore(lines: readonly TranscriptLineRow[]): RowsStore {
  const [store] = useState(() => {
    let current = lines
    const listeners = new Set<() => void>()
    return {
      get: () => current,
      set(next: typeof lines) {
        current = next
        for (const listener of listeners) listener()
      },
      subscribe(listener: () => void) {
        listeners.add(listener)
        return () => listeners.delete(listener)
      },
    }
  })
  useLayoutEffect(() => store.set(lines), [store, lines])
  return store
}

export function useRowLine(row: number): TranscriptLineRow | undefined {
  const { get, subscribe } = useContext(RowsStoreContext)
  return useSyncExternalStore(subscribe, () => get()[row])
}
