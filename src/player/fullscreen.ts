import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

// The view that plays a video registers here how to fill the screen.

/** The item whose video can fill the screen. */
export const useFullscreenable = createStore<{ itemKey: ItemKey | null }>('fullscreenable', () => ({
  itemKey: null,
}))

let enter: (() => void) | null = null

/** Returns a cleanup function, which does nothing if another view has registered since. */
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
