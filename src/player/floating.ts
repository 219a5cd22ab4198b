import { useSyncExternalStore } from 'react'
import { floating } from '@/platform/floating'
import type { FloatingState } from '@/platform/floating/types'

/** Controls the floating window that shows the current line while the app is in the background. */
export function useFloating(): { state: FloatingState; toggle: () => void } {
  const state = useSyncExternalStore(floating.onFloatingChange, floating.getFloating)
  return { state, toggle: () => floating.setFloating(!state.on) }
}
