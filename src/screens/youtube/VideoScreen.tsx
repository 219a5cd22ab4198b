import { useLayoutEffect } from 'react'
import { isDemoId } from '@/core/state/demo-ids'
import { replaceTo } from '@/nav/navigate-ops'
import { usePageParams } from '@/nav/page-params'
import { DemoVideo } from './demo/DemoVideo'

/** Redirects to the player, which plays the user's videos. Only demo videos have their own page. */
export function VideoScreen() {
  const { id = '', at, ref } = usePageParams<{ id: string; at: string; ref: string }>()
  const isDemo = isDemoId(id)
  useLayoutEffect(() => {
    if (!isDemo) replaceTo('H21', { id, ...(at && { at }), ...(ref && { ref }) })
  }, [isDemo, id, at, ref])
  return isDemo && <DemoVideo />
}
