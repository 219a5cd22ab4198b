import { asIs } from '@/core/ui-lang/ui-lang'
import { Toast } from '@/ui/kit/overlays/toast'
import { CardMenu, type CardMenuItem } from './CardMenu'
import type { FeedCardView } from './model/card'
import { hideCard, undoHide } from './model/card-actions'
import { menuHead, noShowLabel } from './model/feed-texts'
import { useTodayUi } from './today-ui'

/** What lies over the feed: the menu of a card, and the way back from hiding one. */
export const FeedChrome = ({ cards }: { cards: readonly FeedCardView[] }) => (
  <>
    <HideToast />
    <OpenMenu cards={cards} />
  </>
)

function HideToast() {
  const lastHide = useTodayUi(state => state.lastHide)
  const dropLastHide = useTodayUi(state => state.dropLastHide)
  if (!lastHide) return null
  const { hide, text } = lastHide
  return (
    <Toast
      key={`${hide.kind}:${hide.key}`}
      text={text}
      action={{ label: '撤销', icon: 'undo', tap: { onPress: undoHide } }}
      onDone={dropLastHide}
    />
  )
}

function OpenMenu({ cards }: { cards: readonly FeedCardView[] }) {
  const menu = useTodayUi(state => state.menu)
  const openMenu = useTodayUi(state => state.openMenu)
  const card = menu === null ? undefined : cards.find(({ key }) => key === menu)
  if (!card) return null
  const { recommended, showTitle } = card
  const items: CardMenuItem[] = [
    {
      label: '不感兴趣',
      icon: 'maskSecondary',
      tap: { k: 'menu.notInterested', onPress: () => hideCard(card, 'item') },
    },
  ]
  if (recommended) {
    items.push({
      label: noShowLabel(showTitle),
      icon: 'prohibited',
      tap: {
        k: 'menu.noShow',
        labelOverride: `不再推荐「${asIs(showTitle)}」`,
        onPress: () => hideCard(card, 'show'),
      },
    })
  }
  return (
    <CardMenu
      head={menuHead(card)}
      items={items}
      onClose={() => openMenu(null)}
      accessibilityLabel={recommended ? '这条推荐的操作' : '这一条的操作'}
    />
  )
}
