import { isWebSource, SHARE_SOURCE, saveClip } from '@/clips/clip-store'
import { CLIP_NOTICE } from '@/clips/clip-text'
import { type NewClip, newClipId } from '@/core/db/accessors/clips'
import { onceKept } from '@/core/db/once-kept'
import { db } from '@/core/db/open'
import { useGate } from '@/core/gate/gate'
import { schedule } from '@/core/state/frozen'
import { useNotice } from '@/core/state/notice'
import { linkInText } from '@/feeds/link/link-in-text'
import { go, toFirstPage } from '@/nav/navigate-ops'
import { useScreen } from '@/nav/screen-store'
import { shares } from '@/platform/shares'
import type { SharedContent } from '@/platform/shares/types'
import { isShowPage } from '@/screens/add/clipboard-link'
import { needsWelcomeNow } from '@/screens/onboarding/welcome-state'
import { askClipsTab } from '@/screens/saved/saved-state'
import { useRoutine } from './use-routine'

/** Keeps text that other apps share as clips, and leads from links to what can be subscribed to. */
export const useShareInbox = () => useRoutine(startInbox)

const startInbox = () => shares.listen(receiveShare)

type Shared = { clip: Omit<NewClip, 'id'> } | { link: string }

const clipOf = (exact: string, url: string, title = ''): Shared => ({
  clip: { url, title, exact, prefix: '', suffix: '' },
})

/** How browsers on phones share marked text: quoted, with its page behind it. */
const QUOTATION = /^["“](.+)["”]\s+(https?:\/\/\S+)$/is

/** What browsers add to an address to have the marked text shown there. */
const TEXT_MARK = /#?:~:.*$/

/** Podcast apps put words of their own before the link of a show: "推荐你听「…」 https://…". */
function linkOf(text: string): string | null {
  if (/^https?:\/\/\S+$/i.test(text)) return text
  const link = linkInText(text)
  return link && isShowPage(link) ? link : null
}

function read(shared: SharedContent): Shared | null {
  const text = shared.text?.trim() ?? ''
  const [, quoted, page] = QUOTATION.exec(text) ?? []
  const webUrl = page?.replace(TEXT_MARK, '') ?? shared.webUrl ?? ''
  const selection = (quoted ?? shared.selection)?.trim()
  const title = shared.title?.trim()
  if (selection) return clipOf(selection, isWebSource(webUrl) ? webUrl : SHARE_SOURCE, title)
  const link = webUrl || linkOf(text)
  if (link) return { link }
  return text ? clipOf(text, SHARE_SOURCE) : null
}

export function receiveShare(content: SharedContent): void {
  const shared = read(content)
  if (!shared) return
  if ('link' in shared) openLink(shared.link)
  else keepClip(shared.clip)
}

function openLink(link: string): void {
  const open = () => go('H50', { link })
  if (!needsWelcomeNow()) {
    open()
    return
  }
  useNotice.getState().show('订阅要先登录')
  // The pages of the sign-in are left first.
  useGate.setState({ pending: { kind: 'use', resume: () => schedule(open, 0) } })
}

function keepClip(clip: Omit<NewClip, 'id'>): void {
  const { show } = useNotice.getState()
  try {
    const outcome = saveClip(db, { id: newClipId(), ...clip })
    void onceKept(() => show(CLIP_NOTICE[outcome]))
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
