import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { noteLayer } from '@/nav/double-tap'
import { usePageCodeOptional } from '@/nav/page-code'
import { backPress } from '@/platform/back-press'

/** Handler that ignores the back button, for dialogs that the user has to answer. */
export const STAY = () => {}

type Taker = { drawn: number; press: () => void }

/** Counts the components rendered so far; gives each one its position in the stacking order. */
let drawn = 0
const takers = new Set<Taker>()

/** Handles the back button while the component's page is on show. */
export function useBackPress(handler: (() => void) | undefined): void {
  const isFocused = usePageCodeOptional()?.focused ?? true
  useBackPressOnTop(isFocused ? handler : undefined)
}

/**
 * Handles the back button in windows above all pages. The topmost handler gets the press, even if
 * it was mounted together with the page below it, or if that page is shown again.
 */
export function useBackPressOnTop(handler: (() => void) | undefined): void {
  const isTaking = handler !== undefined
  const press = useEffectEvent(() => handler?.())
  // Assigned while rendering: a page renders before its overlays, but its effects run after theirs.
  const [place] = useState(() => ++drawn)
  useLayoutEffect(() => {
    if (!isTaking) return
    const taker = { drawn: place, press }
    takers.add(taker)
    noteLayer(true)
    const stop = backPress.listen(() => {
      const [first] = [...takers].sort((a, b) => b.drawn - a.drawn)
      first?.press()
      return true
    })
    return () => {
      takers.delete(taker)
      stop()
      noteLayer(false)
    }
  }, [isTaking, place])
}
