import { useSyncExternalStore } from 'react'
import { floating } from '@/platform/floating'
import type { FloatingState } from '@/platform/floating/types'

/** The window with the current line that stays on the screen when the app is left. */
export function useFloating(): { state: FloatingState; toggle: () => void } {
  const state = useSyncExternalStore(floating.onFloatingChange, floating.getFloating)
  return { state, toggle: () => floating.setFloating(!state.on) }
}
