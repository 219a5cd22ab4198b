import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

// The view that plays a video offers here to fill the screen.

/** The item whose video can. */
export const useFullscreenable = createStore<{ itemKey: ItemKey | null }>('fullscreenable', () => ({
  itemKey: null,
}))

let enter: (() => void) | null = null

/** Returns its removal, which leaves a newer offer alone. */
export function registerFullscreen(itemKey: ItemKey, handler: () => void): () => void {
  enter = handler
  useFullscreenable.setState({ itemKey })
  return () => {
    if (enter !== handler) return
    enter = null
    useFullscreenable.setState({ itemKey: null })
  }
}

export const enterFullscreen = (): void => enter?.()
