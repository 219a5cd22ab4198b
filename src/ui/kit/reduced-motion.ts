import { useEffect, useState } from 'react'
import { AccessibilityInfo } from 'react-native'
import { useFrozen } from '@/core/state/frozen'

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
