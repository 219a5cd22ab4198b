import { useState } from 'react'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { asksToUnsubscribe } from './codes'

export type OpenedSource = ReturnType<typeof useOpenedSource>

/** Returns what a source's page was opened for. */
export function useOpenedSource() {
  const requested = useRequestedCode('source')
  const { id = '', overlay } = usePageParams<{ id: string; overlay?: string }>()
  const [asksAtStart] = useState(overlay === 'unsub' || asksToUnsubscribe(requested))
  return {
    /** A source's key, or the id of a show that is only looked at. */
    id,
    requested,
    asksAtStart,
  }
}
