import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a show in another language than the one studied. */
export const H50e = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    state(2, 'subscribe', { demo: `仍然订阅 ${FOUND.lang.title}` }, [121, 261.06, 88, 44]),
  ],
  ellipsis: [
    FOUND.lang.link,
    'Small talk at work',
    'Ordering coffee like a local',
    'Weekend plans',
  ],
}))
