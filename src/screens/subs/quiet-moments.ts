import { useFocusEffect } from 'expo-router'
import { type RefObject, useCallback, useEffectEvent, useRef } from 'react'
import { tellNow } from '@/core/db/live-tables'
import { onRefreshed } from '@/feeds/refresh/refresh'
import { onFront } from '@/platform/app-state'
import { together } from '@/platform/together'

/** What the user has done with a page since coming to it. */
export type PageUse = {
  /** How far it is scrolled. */
  y: number
  isTouched: boolean
}

/** For a page's `onStartShouldSetResponderCapture`: it sees each touch and takes none. */
export function noteTouch(use: RefObject<PageUse>): false {
  use.current.isTouched = true
  return false
}

/** Scrolled further down, a page is a place that one comes back to. */
const NEAR_TOP = 600

/**
 * Calls back when a page may lay out anew what a refresh has brought, without moving anything under
 * a finger: when that is over and nobody has touched the page, and when the user comes back to its
 * top.
 */
export function useQuietMoments(use: RefObject<PageUse>, layOut: () => void): void {
  const isNew = useRef(true)
  const comeBack = useEffectEvent(() => {
    use.current.isTouched = false
    if (use.current.y < NEAR_TOP) layOut()
  })
  const endRefresh = useEffectEvent(() => {
    const { y, isTouched } = use.current
    if (y > 0 || isTouched) return
    tellNow('items')
    layOut()
  })
  useFocusEffect(
    useCallback(() => {
      if (!isNew.current) comeBack()
      isNew.current = false
      return together(
        onFront(() => comeBack()),
        onRefreshed(() => endRefresh()),
      )
    }, []),
  )
}
