import { useFocusEffect } from 'expo-router'
import { type RefObject, useCallback, useEffectEvent, useRef } from 'react'
import { notifyTable } from '@/core/db/live-tables'
import { onRefreshed } from '@/feeds/refresh/refresh'
import { onFront } from '@/platform/app-state'
import { combineCleanups } from '@/platform/combine-cleanups'

/** What the user has done on a page since opening it. */
export type PageUse = {
  /** Scroll offset. */
  y: number
  isTouched: boolean
}

/**
 * Records a touch. For a page's `onStartShouldSetResponderCapture`, which sees every touch;
 * returning false leaves it to the components.
 */
export function noteTouch(use: RefObject<PageUse>): false {
  use.current.isTouched = true
  return false
}

/** Further down than this, users expect to find the page as they left it. */
const NEAR_TOP = 600

/**
 * Calls `layOut` when a page can show new items without moving anything under the user's finger:
 * after a refresh if the page is untouched at its top, and when the user returns to a page that is
 * near its top.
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
    notifyTable('items')
    layOut()
  })
  useFocusEffect(
    useCallback(() => {
      if (!isNew.current) comeBack()
      isNew.current = false
      return combineCleanups(
        onFront(() => comeBack()),
        onRefreshed(() => endRefresh()),
      )
    }, []),
  )
}
