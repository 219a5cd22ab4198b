import { useEffect, useState } from 'react'
import { AccessibilityInfo } from 'react-native'
import { Easing, ReduceMotion } from 'react-native-reanimated'
import { useFrozen } from '@/core/state/frozen'
import { easingOut } from '@/ui/kit/easing-out'

/** Whether to skip animations, because of the system setting or in a frozen scene. */
export function usePrefersReducedMotion(): boolean {
  const [isReduced, setIsReduced] = useState(false)
  useEffect(() => {
    AccessibilityInfo.isReduceMotionEnabled().then(setIsReduced, () => {})
    const listener = AccessibilityInfo.addEventListener('reduceMotionChanged', setIsReduced)
    return () => listener?.remove()
  }, [])
  return useFrozen() || isReduced
}

/** Reanimated reads the system setting only at the app's start, so components check it. */
const reduceMotion = ReduceMotion.Never

export const easeOut = (duration: number) => ({
  duration,
  reduceMotion,
  easing: easingOut(Easing.cubic),
})

export const HALO = { duration: 1400, easing: easingOut(Easing.quad), reduceMotion }
