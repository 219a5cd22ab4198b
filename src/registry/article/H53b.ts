import { covering, go, state, undrawn, WHOLE_SCREEN } from '../rows'
import type { ScreenTable } from '../types'
import { H53 } from './H53'

/** A line of the article with its explanation. */
export const H53b = (): ScreenTable =>
  covering(H53(), [
    go(13, 'H53', '回到文章', WHOLE_SCREEN),
    go(14, 'H53', '收起讲解', [338, 175, 44, 44]),
    state(15, '说话风格怎么判断', [337, 372, 44, 44], { tip: '展开说话风格各项怎么判断' }),
    state(16, '收起', [329, 474, 44, 44], { context: '口语点' }),
    state(17, '熟了是什么意思', [91, 690, 44, 44], {
      context: '口语点',
      tip: '熟了的说法以后不再出现在速刷里，文稿和讲解照样标；在这集的口语点里点「撤回」能放回来。',
    }),
    state(18, '熟了', [33, 690, 51, 44], {
      context: '口语点',
      aria: { checked: false, role: 'switch' },
    }),
    undrawn(19, { text: '这里不对' }, [289, 690, 68, 44], {
      context: '口语点',
      action: '这句没法报告',
    }),
  ])
