import { back, go, state } from '../rows'
import { FOUND } from '../samples'
import type { ScreenTable } from '../types'

/** A pasted link could not be opened. */
export const H50g = (): ScreenTable => ({
  controls: [
    back(0, '关闭', [8, 54, 44, 44]),
    go(1, 'H50', '清空', [329, 106, 44, 44]),
    state(2, { text: '重试' }, [164, 306.33, 62, 44]),
  ],
  ellipsis: [FOUND.broken.link],
})
