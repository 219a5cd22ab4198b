import { useEffect } from 'react'
import { Platform } from 'react-native'

const CHOICES = '[role="menu"], [role="tablist"], [role="radiogroup"]'

/** In a browser, the arrow keys lead from choice to choice in menus, tabs and segments. */
export function useArrowKeys(): void {
  useEffect(() => {
    if (Platform.OS !== 'web') return
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [])
}

function onKeyDown(event: KeyboardEvent): void {
  // Sliders and text fields have taken theirs by now.
  if (event.defaultPrevented || !(event.target instanceof HTMLElement)) return
  if (event.target.matches('input, textarea')) return
  // A menu that has just opened may have given the focus to what lies around it.
  const group = event.target.closest(CHOICES) ?? event.target.querySelector('[role="menu"]')
  const choices = group?.querySelectorAll<HTMLElement>('[tabindex="0"]')
  if (!choices?.length) return
  const next = placeAfter(event.key, [...choices].indexOf(event.target), choices.length)
  if (next === null) return
  event.preventDefault()
  choices[next]?.focus()
}

/** From `at`, which is -1 before the first choice. After the last one comes the first. */
function placeAfter(key: string, at: number, count: number): number | null {
  switch (key) {
    case 'ArrowDown':
    case 'ArrowRight':
      return (at + 1) % count
    case 'ArrowUp':
    case 'ArrowLeft':
      return at > 0 ? at - 1 : count - 1
    case 'Home':
      return 0
    case 'End':
      return count - 1
    default:
      return null
  }
}
