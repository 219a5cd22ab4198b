import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'

const FIELD = 'input, textarea, [contenteditable]'

export function useKeptFocus(): RefObject<View | null> {
  const ref = useRef<View>(null)
  useEffect(() => {
    const box = ref.current as unknown as HTMLElement
    box.dataset.escape = 'leaves'

    /** Another field that is meant gets the focus, a button doesn't. */
    function keep(event: MouseEvent): void {
      const isHere = box.contains(document.activeElement)
      if (isHere && !(event.target as Element).closest(FIELD)) event.preventDefault()
    }
    /** A sheet that was closed leaves the focus to the page as a whole. */
    function takeBack(): void {
      if (!document.activeElement?.contains(box)) return
      box.querySelector('input')?.focus({ preventScroll: true })
    }
    const takeBackLater = () => setTimeout(takeBack)
    document.addEventListener('mousedown', keep, true)
    document.addEventListener('click', takeBackLater)
    // Heard first, for sheets keep from others what goes on with the focus.
    window.addEventListener('focusin', takeBackLater, true)
    return () => {
      document.removeEventListener('mousedown', keep, true)
      document.removeEventListener('click', takeBackLater)
      window.removeEventListener('focusin', takeBackLater, true)
    }
  }, [])
  return ref
}
