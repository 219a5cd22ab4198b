import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { layout } from '@/design/tokens'
import { useSideWithin } from './column'

// Where the tabs and the mini player float over a page, from the bottom of the screen.

export const TABS_PLACE = { bottom: 24, height: 64 }
export const MINI_PLACE = { bottom: 98, height: 60 }

/** How much of the window the phone's buttons cover at its foot. */
export const useButtonsHeight = (): number => useSafeAreaInsets().bottom

/** What stands so far from the bottom of the screen, or further, comes to lie above the buttons. */
const LOWEST = 16

/**
 * All places at the foot of the screen are designed for a thin home bar. The three buttons that
 * some phones have there are higher, and all that stands there moves up by this much.
 */
export function useFootLift(): number {
  const bottom = useButtonsHeight()
  return bottom > layout.homeBottom ? bottom - LOWEST : 0
}

/** The room that is kept below the last row of a page or a sheet. */
export const useHomeBottom = (): number => layout.homeBottom + useFootLift()

/** Of a card over the foot of a page, which is designed to stand so far from the bottom. */
export function useCardPlace(bottom: number) {
  const side = layout.pageX + useSideWithin()
  return { left: side, right: side, bottom: bottom + useFootLift() }
}
