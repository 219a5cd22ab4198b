import { asIs } from '@/core/ui-lang/ui-lang'
import { Toast } from '@/ui/kit/overlays/toast'
import { CardMenu, type CardMenuItem } from './CardMenu'
import type { FeedCardView } from './model/card'
import { hiddenLabel, menuHead, noShowLabel } from './model/feed-texts'
import { type HideKey, useTodayUi } from './today-ui'

type Props = {
  cards: readonly FeedCardView[]
  onHide: (hide: HideKey) => void
  onUndo: (hide: HideKey) => void
}

/** Overlays of the feed: a card's menu, and the toast that can undo hiding a card. */
export const FeedChrome = ({ onUndo, ...menu }: Props) => (
  <>
    <HideToast onUndo={onUndo} />
    <OpenMenu {...menu} />
  </>
)

function HideToast({ onUndo }: Pick<Props, 'onUndo'>) {
  const lastHide = useTodayUi(state => state.lastHide)
  const dropLastHide = useTodayUi(state => state.dropLastHide)
  if (!lastHide) return null
  const { hide, text } = lastHide
  function undo() {
    onUndo(hide)
    dropLastHide()
  }
  return (
    <Toast
      key={`${hide.kind}:${hide.key}`}
      text={text}
      action={{ label: '撤销', icon: 'undo', tap: { onPress: undo } }}
      onDone={dropLastHide}
    />
  )
}

function OpenMenu({ cards, onHide }: Omit<Props, 'onUndo'>) {
  const menu = useTodayUi(state => state.menu)
  const { openMenu, offerUndo } = useTodayUi.getState()
  const card = menu === null ? undefined : cards.find(({ key }) => key === menu)
  if (!card) return null
  const { recommended, showKey, showTitle } = card
  function hide(hidden: HideKey) {
    onHide(hidden)
    offerUndo(hidden, hiddenLabel(hidden, showTitle))
  }
  const items: CardMenuItem[] = [
    {
      label: '不感兴趣',
      icon: 'maskSecondary',
      tap: { k: 'menu.notInterested', onPress: () => hide({ key: card.key, kind: 'item' }) },
    },
  ]
  if (recommended) {
    items.push({
      label: noShowLabel(showTitle),
      icon: 'prohibited',
      tap: {
        k: 'menu.noShow',
        labelOverride: `不再推荐「${asIs(showTitle)}」`,
        onPress: () => hide({ key: showKey, kind: 'show' }),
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
