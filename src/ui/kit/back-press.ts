import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { noteLayer } from '@/nav/double-tap'
import { usePageCodeOptional } from '@/nav/page-code'
import { backPress } from '@/platform/back-press'

/** Takes the press and does nothing, for what the user has to answer. */
export const STAY = () => {}

type Taker = { drawn: number; press: () => void }

/** How many were drawn so far. */
let drawn = 0
const takers = new Set<Taker>()

/** Takes presses of the back button while its page is on show. */
export function useBackPress(handler: (() => void) | undefined): void {
  const isFocused = usePageCodeOptional()?.focused ?? true
  useBackPressOnTop(isFocused ? handler : undefined)
}

/**
 * The same for windows over all pages. What lies on top takes the press, also when it came together
 * with the page below it, or when that page is returned to.
 */
export function useBackPressOnTop(handler: (() => void) | undefined): void {
  const isTaking = handler !== undefined
  const press = useEffectEvent(() => handler?.())
  // A page is drawn before what lies on it, but takes effect after it.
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
