import { Easing, type EasingFunction } from 'react-native-reanimated'

/**
 * `Easing.out` that is safe in browsers. Their first frame can have a time before the start of the
 * animation, for which the curve would run backwards, so that the view first jumps away.
 */
export function easingOut(curve: EasingFunction): EasingFunction {
  const easeOut = Easing.out(curve)
  return progress => {
    'worklet'
    return easeOut(Math.max(0, progress))
  }
}
