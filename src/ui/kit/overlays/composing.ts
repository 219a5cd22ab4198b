import { useEffect, useEffectEvent, useRef } from 'react'
import { Platform } from 'react-native'

/**
 * Returns a function that tells whether an input method is composing a word. In a browser, the
 * field contains the unfinished letters until then, and changing its text would delete them.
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
