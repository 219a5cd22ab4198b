import { useEffect, useState } from 'react'
import { AccessibilityInfo } from 'react-native'
import { Easing, ReduceMotion } from 'react-native-reanimated'
import { useFrozen } from '@/core/state/frozen'
import { easingOut } from '@/ui/kit/easing-out'

/** Whether everything is to be in its place at once. */
export function usePrefersReducedMotion(): boolean {
  const [isReduced, setIsReduced] = useState(false)
  useEffect(() => {
    AccessibilityInfo.isReduceMotionEnabled().then(setIsReduced, () => {})
    const listener = AccessibilityInfo.addEventListener('reduceMotionChanged', setIsReduced)
    return () => listener?.remove()
  }, [])
  return useFrozen() || isReduced
}

/** The library only knows what the system wanted when the app started. */
const reduceMotion = ReduceMotion.Never

export const easeOut = (duration: number) => ({
  duration,
  reduceMotion,
  easing: easingOut(Easing.cubic),
})

export const HALO = { duration: 1400, easing: easingOut(Easing.quad), reduceMotion }
