import { back, go, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a show that is already subscribed. */
export const H50f = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    go(2, 'show', 'H03', { text: '已订阅 · 去看看' }, [121, 261.06, 105.38, 44]),
  ],
  ellipsis: [
    FOUND.already.link,
    '#131 新しい部屋の話',
    '#130 はじめての敬語',
    '#129 関西出身の友だち',
  ],
}))
