import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { layout } from '@/design/tokens'

/** Phones are lower than this when they are held sideways, and no other window is meant to be. */
const LOW = 500

/** What matters most needs all the height there is. */
export function useIsLowWindow(): boolean {
  const { width, height } = useWindowDimensions()
  return width > height && height < LOW
}

/** Where the content of a page begins. */
export function usePageTop(): number {
  const { top } = useSafeAreaInsets()
  return useIsLowWindow() ? top : Math.max(layout.statusTop, top)
}
