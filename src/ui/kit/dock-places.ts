import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { layout } from '@/design/tokens'

// Where the tabs and the mini player float over a page, from the bottom of the screen.

export const TABS_PLACE = { bottom: 24, height: 64 }
export const MINI_PLACE = { bottom: 98, height: 60 }

/** What stands so far from the bottom of the screen, or further, comes to lie above the buttons. */
const LOWEST = 16

/**
 * All places at the foot of the screen are designed for a thin home bar. The three buttons that
 * some phones have there are higher, and all that stands there moves up by this much.
 */
export function useFootLift(): number {
  const { bottom } = useSafeAreaInsets()
  return bottom > layout.homeBottom ? bottom - LOWEST : 0
}

/** The room that is kept below the last row of a page or a sheet. */
export const useHomeBottom = (): number => layout.homeBottom + useFootLift()
