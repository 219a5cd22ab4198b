import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { layout } from '@/design/tokens'
import { useFullHeight } from './keyboard-height'

/** Phones are lower than this when they are held sideways, and halves of a split screen. */
const LOW = 500

/** What matters most needs all the height there is. */
export const useIsLowWindow = (): boolean => useFullHeight() < LOW

/** As a phone is that is held sideways. */
export function useIsLowAndWide(): boolean {
  const { width } = useWindowDimensions()
  const height = useFullHeight()
  return height < LOW && width > height
}

/** Where the content of a page begins. */
export function usePageTop(): number {
  const { top } = useSafeAreaInsets()
  return useIsLowWindow() ? top : Math.max(layout.statusTop, top)
}
