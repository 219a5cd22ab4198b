import { back, go } from '../rows'
import { FOUND } from '../samples'
import type { ScreenTable } from '../types'

/** A pasted link led to a page without a feed. */
export const H50d = (): ScreenTable => ({
  controls: [
    back(0, '关闭', [8, 54, 44, 44]),
    go(1, 'H50', '清空', [329, 106, 44, 44]),
    go(2, 'H50', { text: '换一个链接' }, [143, 306.33, 104, 44]),
  ],
  ellipsis: [FOUND.nofeed.link],
})
