import { useEffect, useRef } from 'react'
import { createStore } from './create-store'

export type FrozenState = {
  /** Timers stand still, for captures of designed screens. */
  frozen: boolean
  /** Screens show the demo world instead of the user's data. On until live mode starts. */
  scene: boolean
  /** What the address that opened a scene asked for. */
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
export const sceneNow = () => useFrozenStore.getState().scene
/** Whether the app works on the user's data now. */
export const liveNow = () => !sceneNow() && !frozenNow()
export const useFrozen = () => useFrozenStore(state => state.frozen)
export const useScene = () => useFrozenStore(state => state.scene)

/** A one-shot timer for screens, silent while frozen. Returns its cancel function. */
export function schedule(fn: () => void, ms: number): () => void {
  if (frozenNow()) return () => {}
  const timer = setTimeout(() => {
    if (!frozenNow()) fn()
  }, ms)
  return () => clearTimeout(timer)
}

/** Calls the latest `fn` every `ms` while the screen is there and nothing is frozen. */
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
