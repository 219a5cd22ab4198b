import { AndroidHaptics, performAndroidHapticsAsync } from 'expo-haptics'
import type { Haptics } from './types'

const perform = (effect: AndroidHaptics) => {
  // Android 10 and older don't know every effect; nobody misses it.
  performAndroidHapticsAsync(effect).catch(() => {})
}

export const haptics: Haptics = {
  impactLight: () => perform(AndroidHaptics.Keyboard_Tap),
  impactError: () => perform(AndroidHaptics.Reject),
}
