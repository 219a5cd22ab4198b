import { useEffect, useState } from 'react'
import { Keyboard, useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** Returns how much of the window the on-screen keyboard covers. */
export function useKeyboardHeight(): number {
  const { bottom } = useSafeAreaInsets()
  const [height, setHeight] = useState(() => Keyboard.metrics?.()?.height ?? 0)
  useEffect(() => {
    const showListener = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
      setHeight(endCoordinates.height),
    )
    const hideListener = Keyboard.addListener('keyboardDidHide', () => setHeight(0))
    return () => {
      showListener.remove()
      hideListener.remove()
    }
  }, [])
  // Android measures the keyboard from the navigation bar up, but the window continues below it.
  return height && height + bottom
}

/** Returns the window's height, including the part that a keyboard covers. */
export const useFullHeight = (): number => useWindowDimensions().height
