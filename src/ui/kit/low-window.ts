import { useWindowDimensions } from 'react-native'

/** Phones are lower than this when they are held sideways, and no other window is meant to be. */
const LOW = 500

/** What matters most needs all the height there is. */
export function useIsLowWindow(): boolean {
  const { width, height } = useWindowDimensions()
  return width > height && height < LOW
}
