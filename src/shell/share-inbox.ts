import { isWebSource, SHARE_SOURCE, saveClip } from '@/clips/clip-store'
import { CLIP_NOTICE } from '@/clips/clip-text'
import { type NewClip, newClipId } from '@/core/db/accessors/clips'
import { db } from '@/core/db/open'
import { isLiveMode } from '@/core/labels'
import { useNotice } from '@/core/state/notice'
import { toFirstPage } from '@/nav/navigate-ops'
import { useScreen } from '@/nav/screen-store'
import { shares } from '@/platform/shares'
import type { SharedContent } from '@/platform/shares/types'
import { needsWelcomeNow } from '@/screens/onboarding/welcome-state'
import { askClipsTab } from '@/screens/saved/saved-state'
import { useRoutine } from './use-routine'

export const SHARE_NOTICE = { noText: '没有选中文字：先选一段再分享' } as const

/** Keeps text that other apps share as clips. */
export const useShareInbox = () => useRoutine(startInbox)

const startInbox = () => shares.listen(receiveShare)

export type ShareOutcome =
  | { kind: 'clip'; draft: Omit<NewClip, 'id'> }
  /** Something was shared, but nothing to study. */
  | { kind: 'noText' }
  | { kind: 'none' }

const clipOf = (exact: string, url: string, title = ''): ShareOutcome => ({
  kind: 'clip',
  draft: { url, title, exact, prefix: '', suffix: '' },
})

/** How browsers on phones share marked text: quoted, with its page behind it. */
const QUOTATION = /^["“](.+)["”]\s+(https?:\/\/\S+)$/is

/** What browsers add to an address to have the marked text shown there. */
const TEXT_MARK = /#?:~:.*$/

export function shareToClip(shared: SharedContent): ShareOutcome {
  const text = shared.text?.trim() ?? ''
  const [, quoted, page] = QUOTATION.exec(text) ?? []
  const webUrl = page?.replace(TEXT_MARK, '') ?? shared.webUrl ?? ''
  const selection = (quoted ?? shared.selection)?.trim()
  const title = shared.title?.trim()
  if (selection) return clipOf(selection, isWebSource(webUrl) ? webUrl : SHARE_SOURCE, title)
  if (!text) return { kind: webUrl ? 'noText' : 'none' }
  if (text === webUrl || /^https?:\/\/\S+$/i.test(text)) return { kind: 'noText' }
  return clipOf(text, SHARE_SOURCE)
}

export function receiveShare(shared: SharedContent): void {
  if (!isLiveMode()) return
  const { show } = useNotice.getState()
  const outcome = shareToClip(shared)
  if (outcome.kind === 'noText') show(SHARE_NOTICE.noText)
  if (outcome.kind !== 'clip') return
  try {
    show(CLIP_NOTICE[saveClip(db, { id: newClipId(), ...outcome.draft })])
  } catch (error) {
    console.warn('[Tavolin] 分享进来的没存成摘录：', error)
    show(CLIP_NOTICE.notSaved)
    return
  }
  if (needsWelcomeNow()) return
  toFirstPage('H42')
  // The tab is to show its clips, and not what this code stands for.
  useScreen.setState({ switchTo: null })
  askClipsTab()
}
