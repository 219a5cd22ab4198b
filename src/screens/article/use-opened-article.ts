import { useState } from 'react'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { overlayOfCode, overlayOfParam } from './codes'

export type OpenedArticle = ReturnType<typeof useOpenedArticle>

/** Returns what an article's page was opened for. */
export function useOpenedArticle() {
  const { id = '', overlay, at } = usePageParams<Record<string, string>>()
  const requested = useRequestedCode('article')
  // Where the page begins; what comes later is its own.
  const [start] = useState(() => ({
    overlayAtStart: overlayOfParam(overlay) ?? overlayOfCode(requested),
    lineAtStart: at && /^\d+$/.test(at) ? Number(at) : undefined,
  }))
  return { id, requested, ...start }
}
