import { useEffect, useRef } from 'react'
import { createStore } from './create-store'

export type FrozenState = {
  /** Whether timers are stopped, for screenshots of designed screens. */
  frozen: boolean
  /** Whether screens show demo data instead of the user's. On until live mode starts. */
  scene: boolean
  /** Query parameters of the URL that opened a scene. */
  params: Record<string, string>
  set(frozen: boolean, params?: Record<string, string>): void
  setScene(scene: boolean): void
}

export const useFrozenStore = createStore<FrozenState>('frozen', set => ({
  frozen: false,
  scene: true,
  params: {},
  set: (frozen, params = {}) => set({ frozen, params }),
  setScene: scene => set({ scene }),
}))

export const frozenNow = () => useFrozenStore.getState().frozen
export const useFrozen = () => useFrozenStore(state => state.frozen)
export const useScene = () => useFrozenStore(state => state.scene)

/**
 * A `setTimeout` for screens that never fires while frozen. Returns the function that cancels it.
 */
export function schedule(fn: () => void, ms: number): () => void {
  if (frozenNow()) return () => {}
  const timer = setTimeout(() => {
    if (!frozenNow()) fn()
  }, ms)
  return () => clearTimeout(timer)
}

/** Calls the latest `fn` every `ms` while the component is mounted and not frozen. */
export function useTicker(fn: () => void, ms: number): void {
  const frozen = useFrozen()
  const latest = useRef(fn)
  useEffect(() => {
    latest.current = fn
  })
  useEffect(() => {
    if (frozen) return
    const timer = setInterval(() => latest.current(), ms)
    return () => clearInterval(timer)
  }, [frozen, ms])
}
