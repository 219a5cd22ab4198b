import { back, go, state } from '../rows'
import { FOUND } from '../samples'
import type { ScreenTable } from '../types'

/** A pasted link led to a YouTube channel. */
export const H50b = (): ScreenTable => ({
  controls: [
    back(0, '关闭', [8, 54, 44, 44]),
    go(1, 'H50', '清空', [329, 106, 44, 44]),
    state(2, { demo: `订阅 ${FOUND.youtube.title}` }, [121, 261.06, 64, 44]),
  ],
  ellipsis: [FOUND.youtube.link, '谷中銀座を歩く', '雨の日の神保町', '早朝の築地'],
})
