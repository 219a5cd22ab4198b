import { useState } from 'react'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { overlayOfCode, overlayOfParam } from './codes'

export type OpenedArticle = ReturnType<typeof useOpenedArticle>

/** Returns what the URL asks the article's page to open. */
export function useOpenedArticle() {
  const { id = '', overlay, at } = usePageParams<Record<string, string>>()
  const requested = useRequestedCode('article')
  // Read once: after opening, the page manages its own state.
  const [start] = useState(() => ({
    overlayAtStart: overlayOfParam(overlay) ?? overlayOfCode(requested),
    lineAtStart: at && /^\d+$/.test(at) ? Number(at) : undefined,
  }))
  return { id, requested, ...start }
}
