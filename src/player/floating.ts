import { useEffect, useState } from 'react'
import type { FloatingState } from '@/platform/audio/types'
import { nativeAudio } from '@/playback/core/native-bridge'

/** The window with the current line that stays on the screen when the app is left. */
export function useFloating(): { state: FloatingState; toggle: () => void } {
  const [state, setState] = useState(nativeAudio.getFloating)
  const { supported, on } = state
  useEffect(() => {
    if (!supported) return
    const subscription = nativeAudio.addListener('onFloatingChange', setState)
    return () => subscription.remove()
  }, [supported])
  return { state, toggle: () => setState(nativeAudio.setFloating(!on)) }
}
