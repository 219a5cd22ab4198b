import { useEffect, useEffectEvent, useRef } from 'react'
import { Platform } from 'react-native'

/**
 * Tells whether a word is being typed through an input method. In a browser its letters stand in
 * the field until then, and changing the field's text would take them away.
 */
export function useComposing(onEnd: () => void): () => boolean {
  const isComposing = useRef(false)
  const end = useEffectEvent(onEnd)
  useEffect(() => {
    if (Platform.OS !== 'web') return
    function follow({ type }: Event): void {
      isComposing.current = type === 'compositionstart'
      if (!isComposing.current) end()
    }
    document.addEventListener('compositionstart', follow)
    document.addEventListener('compositionend', follow)
    return () => {
      document.removeEventListener('compositionstart', follow)
      document.removeEventListener('compositionend', follow)
    }
  }, [])
  return () => isComposing.current
}
