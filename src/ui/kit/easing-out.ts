import { Easing, type EasingFunction } from 'react-native-reanimated'

/**
 * `Easing.out` without a glitch in browsers: their first frame can have a time before the start of
 * the animation. The curve then runs backwards, and the view jumps the wrong way first.
 */
export function easingOut(curve: EasingFunction): EasingFunction {
  const easeOut = Easing.out(curve)
  return progress => {
    'worklet'
    return easeOut(Math.max(0, progress))
  }
}
