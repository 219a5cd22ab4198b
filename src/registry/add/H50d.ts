import { back, go, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a page without a feed. */
export const H50d = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    go(2, 'again', 'H50', { text: '换一个链接' }, [143, 306.33, 104, 44]),
  ],
  ellipsis: [FOUND.nofeed.link],
}))
