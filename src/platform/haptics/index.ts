import { AndroidHaptics, performAndroidHapticsAsync } from 'expo-haptics'
import type { Haptics } from './types'

const perform = (effect: AndroidHaptics) => {
  // Android 10 and earlier lack some effects, which doesn't matter.
  performAndroidHapticsAsync(effect).catch(() => {})
}

export const haptics: Haptics = {
  impactLight: () => perform(AndroidHaptics.Keyboard_Tap),
  impactError: () => perform(AndroidHaptics.Reject),
}
