import { useSyncExternalStore } from 'react'
import { useWindowDimensions } from 'react-native'

/** Returns how much of the window the on-screen keyboard covers. */
export const useKeyboardHeight = (): number => useSyncExternalStore(listen, coveredHeight)

/** Returns the window's height, including the part that a keyboard covers. */
export const useFullHeight = (): number => useWindowDimensions().height + useKeyboardHeight()

const CHANGES = ['resize', 'scroll'] as const

let lastCovered: number | null = null

/** Caches the result: measuring forces a layout, and many components ask on every render. */
function coveredHeight(): number {
  if (lastCovered === null) {
    // Registered before the listeners of the components, so that these see the new value.
    for (const change of CHANGES) {
      window.visualViewport?.addEventListener(change, () => {
        lastCovered = measure()
      })
    }
    lastCovered = measure()
  }
  return lastCovered
}

/** Browsers don't resize the window for the keyboard, only the visual viewport. */
function measure(): number {
  const viewport = window.visualViewport
  // Zooming in shrinks the visual viewport as well.
  if (!viewport || viewport.scale > 1) return 0
  return Math.max(0, Math.round(window.innerHeight - viewport.offsetTop - viewport.height))
}

function listen(onChange: () => void): () => void {
  for (const change of CHANGES) window.visualViewport?.addEventListener(change, onChange)
  return () => {
    for (const change of CHANGES) window.visualViewport?.removeEventListener(change, onChange)
  }
}
