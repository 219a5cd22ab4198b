import { useMemo } from 'react'
import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'

/** The window, and how much of each side of it the phone's buttons and camera cover. */
export function useWindowFrame() {
  const { width, height } = useWindowDimensions()
  const insets = useSafeAreaInsets()
  return useMemo(() => ({ width, height, insets }), [width, height, insets])
}
