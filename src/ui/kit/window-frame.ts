import { useMemo } from 'react'
import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** Returns the size of the window and its safe-area insets. */
export function useWindowFrame() {
  const { width, height } = useWindowDimensions()
  const insets = useSafeAreaInsets()
  return useMemo(() => ({ width, height, insets }), [width, height, insets])
}
