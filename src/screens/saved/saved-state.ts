import { createStore } from '@/core/state/create-store'
import { resetTabTo } from '@/nav/navigate-ops'

/** Whether the saved tab should switch to its clips. */
export const useClipsTab = createStore<{ ask: boolean }>('clipsTab', () => ({ ask: false }))

export const askClipsTab = (): void => useClipsTab.setState({ ask: true })

/** When the saved tab was last asked to open with its lines. */
export const useLinesTab = createStore<{ at: number }>('linesTab', () => ({ at: 0 }))

/** Opens the saved tab with its lines. */
export function openSavedLines(): void {
  useLinesTab.setState({ at: Date.now() })
  resetTabTo('H42')
}
