import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a podcast. */
export const H50a = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    state(2, 'subscribe', { text: '订阅' }, [121, 261.06, 64, 44]),
    state(3, 'toggle', '提前下载并转写新的一集', [306, 411.06, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
  ],
  ellipsis: [
    FOUND.podcast.link,
    '#212 終電を逃した夜の過ごし方',
    '#211 ひとり旅の荷物は軽く',
    '#210 大人になってからの習いごと',
  ],
}))
