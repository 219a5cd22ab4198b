import { pickSubtitlesFor } from '@/books/local/import-actions'
import type { ItemKey } from '@/core/db/keys'
import { useUndrawn } from '@/core/state/notice'
import { openItem } from '@/feeds/source/actions'
import type { RowAction, RowLink, SourceItemRow } from '@/feeds/source/types'
import type { ScreenCode } from '@/nav/codes'
import { go, toFirstPage } from '@/nav/navigate-ops'
import { openOutside } from '@/nav/system-actions'
import type { ControlTapProps } from '@/nav/tap'
import { controlOf } from '@/registry'
import { askLinesTab } from '@/screens/saved/saved-state'
import { useSourceUi } from './source-ui'

/** What the controls of an item's row do. */
export type RowTaps = {
  title?: ControlTapProps
  link(link: RowLink): ControlTapProps
  /** None for what has a button of its own. */
  action?: ControlTapProps
}

function follow({ target }: RowLink, id: ItemKey): void {
  if (target !== 'H42') {
    go(target, { id })
    return
  }
  askLinesTab()
  toFirstPage(target)
}

export function liveTaps({ key, open, url, action }: SourceItemRow): RowTaps {
  function openRow(): void {
    openItem(key)
    if (open) go(open, { id: key })
    else if (url) openOutside(url)
  }
  return {
    title: open || url ? { onPress: openRow } : undefined,
    link: link => ({ onPress: () => follow(link, key) }),
    action: action?.kind === 'pickSubs' ? { onPress: () => void pickSubtitlesFor(key) } : undefined,
  }
}

/** In the demo world a control does what its row in the code's table says, if it has one. */
export function demoTaps(row: SourceItemRow, code: ScreenCode, isFirst: boolean): RowTaps {
  const { key: id, open, action } = row
  const nameOf = (part: string) => controlOf(code, `${id}.${part}`)?.name
  const control = (part: string, tap: ControlTapProps, onPress: () => void): ControlTapProps => {
    const k = nameOf(part)
    return k ? { ...tap, k } : { onPress }
  }
  const toPage = (part: string, target: ScreenCode) =>
    control(part, { params: { id } }, () => go(target, { id }))
  return {
    title:
      open === null
        ? undefined
        : isFirst && code === 'H03'
          ? { ot: 0, params: { id } }
          : toPage('title', open),
    link: link => control(link.kind, { params: { id } }, () => follow(link, id)),
    action: action && actionTap(action),
  }

  function actionTap(action: RowAction): ControlTapProps {
    const { download, stop } = useSourceUi.getState()
    switch (action.kind) {
      case 'play':
        return toPage('play', action.target)
      case 'stop':
        return { k: nameOf('stop'), onPress: () => stop(id) }
      case 'download':
      case 'retry':
        return { k: nameOf(action.kind), onPress: () => download(id) }
      case 'origin': {
        const { url } = action
        return control('origin', { payload: { url } }, () => openOutside(url))
      }
      case 'pickSubs':
        return control('pickSubs', {}, () =>
          useUndrawn.getState().open('选字幕文件（系统文件选择器）'),
        )
    }
  }
}
