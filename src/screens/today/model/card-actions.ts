import { dismiss, undismiss } from '@/core/db/accessors/dismissed'
import { tellNow } from '@/core/db/live-tables'
import { db } from '@/core/db/open'
import { sceneNow } from '@/core/state/frozen'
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
