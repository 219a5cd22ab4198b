import { useWindowDimensions, View } from 'react-native'
import { langOfText } from '@/analysis/articles/article-lang'
import { reportHere } from '@/analysis/reports'
import { copyOriginalLabel } from '@/core/lang/current'
import { isJapanese } from '@/core/lang/packs'
import { useScene } from '@/core/state/frozen'
import { useUndrawn } from '@/core/state/notice'
import { useTheme } from '@/design/theme'
import { go } from '@/nav/navigate-ops'
import { useHomeBottom } from '@/ui/kit/dock-places'
import { usePageTop } from '@/ui/kit/low-window'
import { ContextMenu, type MenuItem, menuHeight } from '@/ui/kit/overlays/context-menu'
import type { Anchor } from '@/ui/kit/overlays/more-menu'
import { AnswerToast } from '@/ui/kit/overlays/notice-toast'
import { OverTabs } from '@/ui/skin/frost-kit'
import { SavedLineRow } from '@/ui/transcript/SavedLineRow'
import type { SavedLineView } from '../model/line-view'

/** Where the first row stands, until the right one is measured. */
const FIRST_ROW: Anchor = { y: 237, h: 57.25 }
const GAP = 8

type Props = { line: SavedLineView; place: Anchor | null; onClose: () => void }

/** What can be done with a saved line, which is lifted out of its list. */
export function LineMenu({ line, place, onClose }: Props) {
  const { c } = useTheme()
  const isScene = useScene()
  const hidden = useUndrawn(({ action }) => action !== null)
  const lowest = useWindowDimensions().height - useHomeBottom()
  const pageTop = usePageTop()
  const { queue, explained, card, copy, report } = line
  const lang = langOfText(copy)
  const { y, h } = place ?? FIRST_ROW
  const leave = (act: () => void) =>
    isScene
      ? {}
      : {
          onPress() {
            onClose()
            act()
          },
        }

  const ofWords: MenuItem[] = [
    {
      label: copyOriginalLabel(lang),
      icon: 'copy',
      tap: { k: 'menu.copy', payload: { text: copy } },
    },
    {
      label: '这里不对',
      icon: 'flag',
      groupStart: true,
      tap: { k: 'menu.report', ...(report && { drawn: true, ...leave(() => reportHere(report)) }) },
    },
  ]
  // Lines in other languages have nothing explained.
  const explain: MenuItem = {
    label: '看讲解',
    icon: 'explain',
    tap: {
      k: 'menu.explain',
      params: queue.params,
      ...leave(() => go(explained.code, explained.params)),
    },
  }
  const items: MenuItem[] = [
    ...(isJapanese(lang) ? [explain] : []),
    { label: '取消收藏', icon: 'saved', tap: { k: 'menu.unsave' } },
    {
      label: '做成分享卡',
      icon: 'shareCard',
      tap: { k: 'menu.card', params: card, ...leave(() => go('H44', card)) },
    },
    // A moment can be saved without a line.
    ...(copy === '' ? [] : ofWords),
  ]

  const previewTop = y - 1
  const menu = menuHeight(items, false)
  const below = Math.ceil(previewTop + h + 2 + GAP)
  const isRoomBelow = below + menu <= lowest
  const above = Math.max(pageTop, Math.floor(previewTop - GAP - menu))
  return (
    <OverTabs hidden={hidden} onClose={onClose}>
      <ContextMenu
        items={items}
        previewTop={previewTop}
        preview={
          <View style={{ backgroundColor: c.panel }}>
            <SavedLineRow
              variant={line.seen ? 'seen' : 'new'}
              no={line.no}
              sub={line.sub}
              runs={line.runs()}
              kanjiLine={line.kanjiLine}
              zh={line.zh}
              tap={{}}
              divider={false}
            />
          </View>
        }
        menuTop={isRoomBelow ? below : above}
        growsUp={!isRoomBelow}
        scrimTap={{ k: 'menu.scrim' }}
      />
      <AnswerToast />
    </OverTabs>
  )
}
