import { useSyncExternalStore } from 'react'
import { useWindowDimensions } from 'react-native'

/** How much of the window the soft keyboard covers. */
export const useKeyboardHeight = (): number => useSyncExternalStore(listen, covered)

/** Of the window, whether or not a keyboard covers part of it. */
export const useFullHeight = (): number => useWindowDimensions().height + useKeyboardHeight()

const CHANGES = ['resize', 'scroll'] as const

let lastCovered: number | null = null

/** The browser lays the page out to answer, and every part of a page asks whenever it is drawn. */
function covered(): number {
  if (lastCovered === null) {
    // These come before the listeners of whoever asks.
    for (const change of CHANGES) {
      window.visualViewport?.addEventListener(change, () => {
        lastCovered = measure()
      })
    }
    lastCovered = measure()
  }
  return lastCovered
}

/** The keyboard leaves the window as it is and narrows what can be seen of it. */
function measure(): number {
  const seen = window.visualViewport
  // Zoomed in, less is seen as well.
  if (!seen || seen.scale > 1) return 0
  return Math.max(0, Math.round(window.innerHeight - seen.offsetTop - seen.height))
}

function listen(onChange: () => void): () => void {
  for (const change of CHANGES) window.visualViewport?.addEventListener(change, onChange)
  return () => {
    for (const change of CHANGES) window.visualViewport?.removeEventListener(change, onChange)
  }
}
