import { Easing, ReduceMotion } from 'react-native-reanimated'
import { easingOut } from '@/ui/kit/easing-out'

/**
 * Reanimated reads the system setting only at the app's start, so components check it with
 * `usePrefersReducedMotion`.
 */
const reduceMotion = ReduceMotion.Never

export const easeOut = (duration: number) => ({
  duration,
  reduceMotion,
  easing: easingOut(Easing.cubic),
})

export const HALO = { duration: 1400, easing: easingOut(Easing.quad), reduceMotion }
