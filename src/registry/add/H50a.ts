import { back, go, state } from '../rows'
import { FOUND } from '../samples'
import type { ScreenTable } from '../types'

/** A pasted link led to a podcast. */
export const H50a = (): ScreenTable => ({
  controls: [
    back(0, '关闭', [8, 54, 44, 44]),
    go(1, 'H50', '清空', [329, 106, 44, 44]),
    state(2, { text: '订阅' }, [121, 261.06, 64, 44]),
    state(3, '提前下载并转写新的一集', [306, 411.06, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
  ],
  ellipsis: [
    FOUND.podcast.link,
    '#212 終電を逃した夜の過ごし方',
    '#211 ひとり旅の荷物は軽く',
    '#210 大人になってからの習いごと',
  ],
})
