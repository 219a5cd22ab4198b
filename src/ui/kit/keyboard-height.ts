import { useEffect, useState } from 'react'
import { Keyboard, useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** How much of the window the soft keyboard covers. */
export function useKeyboardHeight(): number {
  const { bottom } = useSafeAreaInsets()
  const [height, setHeight] = useState(() => Keyboard.metrics?.()?.height ?? 0)
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
      setHeight(endCoordinates.height),
    )
    const hidden = Keyboard.addListener('keyboardDidHide', () => setHeight(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  }, [])
  // Android measures it from the system's bar up, which the window reaches below.
  return height && height + bottom
}

/** Of the window, whether or not a keyboard covers part of it. */
export const useFullHeight = (): number => useWindowDimensions().height
