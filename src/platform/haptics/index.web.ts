import type { Haptics } from './types'

// Milliseconds on, off, on. Safari and desktops have no `vibrate`.
export const haptics: Haptics = {
  impactLight: () => navigator.vibrate?.(10),
  impactError: () => navigator.vibrate?.([30, 60, 30]),
}
