import { useSyncExternalStore } from 'react'
import { useWindowDimensions } from 'react-native'

/** How much of the window the soft keyboard covers. */
export const useKeyboardHeight = (): number => useSyncExternalStore(listen, covered)

/** Of the window, whether or not a keyboard covers part of it. */
export const useFullHeight = (): number => useWindowDimensions().height + useKeyboardHeight()

/** The keyboard leaves the window as it is and narrows what can be seen of it. */
function covered(): number {
  const seen = window.visualViewport
  // Zoomed in, less is seen as well.
  if (!seen || seen.scale > 1) return 0
  return Math.max(0, Math.round(window.innerHeight - seen.offsetTop - seen.height))
}

function listen(onChange: () => void): () => void {
  const seen = window.visualViewport
  seen?.addEventListener('resize', onChange)
  seen?.addEventListener('scroll', onChange)
  return () => {
    seen?.removeEventListener('resize', onChange)
    seen?.removeEventListener('scroll', onChange)
  }
}
