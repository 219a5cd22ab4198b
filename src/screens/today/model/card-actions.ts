import { dismiss, undismiss } from '@/core/db/accessors/dismissed'
import { tellNow } from '@/core/db/live-tables'
import { db } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { sceneNow } from '@/core/state/frozen'
import { noticeSubscribeFailure } from '@/feeds/subscribe/failure-text'
import { type HideKey, useTodayUi } from '../today-ui'
import type { FeedCardView } from './card'
import { hiddenLabel } from './feed-texts'

// What can be done with a card of the feed. The designed feed forgets it with the next start.

export function hideCard(card: FeedCardView, kind: HideKey['kind']): void {
  const hide = { key: kind === 'item' ? card.key : card.showKey, kind }
  const isScene = sceneNow()
  if (!isScene) {
    dismiss(db, hide.key, kind)
    tellNow('dismissed')
  }
  useTodayUi.getState().hide(hide, hiddenLabel(hide, card.showTitle), isScene)
}

export function undoHide(): void {
  const { lastHide, unhide } = useTodayUi.getState()
  if (lastHide && !sceneNow()) {
    undismiss(db, lastHide.hide.key)
    tellNow('dismissed')
  }
  unhide()
}

/** The card shows at once that it is subscribed, and takes that back should it fail. */
export async function subscribeCard(card: FeedCardView): Promise<void> {
  if (card.subscribe?.done) return
  const { markSubscribed, unmarkSubscribed } = useTodayUi.getState()
  markSubscribed(card.key)
  try {
    await card.onSubscribe?.()
  } catch (error) {
    unmarkSubscribed(card.key)
    noticeSubscribeFailure(error)
    console.warn('[Tavolin] 没订上：', logReason(error))
  }
}
