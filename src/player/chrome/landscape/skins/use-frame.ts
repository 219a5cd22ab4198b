import { useMemo } from 'react'
import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { Frame } from './frame'

export function useFrame(): Frame {
  const { width, height } = useWindowDimensions()
  const insets = useSafeAreaInsets()
  return useMemo(() => ({ width, height, insets }), [width, height, insets])
}
