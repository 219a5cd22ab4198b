import type { Haptics } from './types'

// Milliseconds on, off, on. Safari and desktop browsers have no `vibrate`.
export const haptics: Haptics = {
  impactLight: () => navigator.vibrate?.(10),
  impactError: () => navigator.vibrate?.([30, 60, 30]),
}
