import { go, state } from '../rows'
import type { ScreenTable } from '../types'

/** What a round of quick review came to. */
export const H30 = (): ScreenTable => ({
  controls: [
    go(0, 'H21', { demo: '收起速刷，回到 086 接着听' }, [8, 54, 44, 44]),
    go(1, 'H09', '刷哪些', [338, 54, 44, 44]),
    state(2, '熟了是什么意思', [104, 232, 44, 44]),
    go(3, 'H24', { text: '精听这 3 句' }, [16, 566, 358, 48]),
    go(4, 'H28', { text: '再刷跳过的 6 个' }, [16, 626, 358, 48]),
    go(5, 'H21', { text: '回到 086 接着听' }, [16, 686, 358, 48]),
  ],
})
