import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link that couldn't be opened. */
export const H50g = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    state(2, 'again', { text: '重试' }, [164, 306.33, 62, 44]),
  ],
  ellipsis: [FOUND.broken.link],
}))
