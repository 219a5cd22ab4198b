import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a YouTube channel. */
export const H50b = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    state(2, 'subscribe', { demo: `订阅 ${FOUND.youtube.title}` }, [121, 261.06, 64, 44]),
  ],
  ellipsis: [FOUND.youtube.link, '谷中銀座を歩く', '雨の日の神保町', '早朝の築地'],
}))
