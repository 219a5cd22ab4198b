import { useFrozen } from '@/core/state/frozen'
import { useBottomInset } from '@/ui/kit/dock-places'
import { useKeyboardHeight } from '@/ui/kit/keyboard-height'

/** The height of the phone's keyboard in the designed screens. */
const KEYBOARD_DESIGN = 291

export const DRILL_BAR = 56

/** How much of the screen the phone's keyboard takes. */
export function useKeyboardInset(): number {
  const height = useKeyboardHeight()
  return useFrozen() ? KEYBOARD_DESIGN : height
}

/**
 * How much room a drill leaves below its bar, and whether that is for a keyboard. `appKeyboard` is
 * the height of the app's own.
 */
export function useDrillKeyboard(appKeyboard = 0): { bottom: number; open: boolean } {
  const height = useKeyboardInset()
  const live = !useFrozen()
  const buttons = useBottomInset()
  if (appKeyboard > 0) return { bottom: appKeyboard, open: live }
  return { bottom: Math.max(height, buttons), open: height > 0 && live }
}
