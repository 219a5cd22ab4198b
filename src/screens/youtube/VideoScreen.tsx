import { useLayoutEffect } from 'react'
import { isDemoId } from '@/core/state/demo-ids'
import { replaceTo } from '@/nav/navigate-ops'
import { usePageParams } from '@/nav/page-params'
import { DemoVideo } from './demo/DemoVideo'

/** Videos open in the player. Only those of the demo have a page of their own. */
export function VideoScreen() {
  const { id = '', at, ref } = usePageParams<{ id: string; at: string; ref: string }>()
  const isDemo = isDemoId(id)
  useLayoutEffect(() => {
    if (!isDemo) replaceTo('H21', { id, ...(at && { at }), ...(ref && { ref }) })
  }, [isDemo, id, at, ref])
  return isDemo && <DemoVideo />
}
