import { allCovered, go } from '../rows'
import type { ScreenTable } from '../types'
import { H12 } from './H12'

/** The question before signing out, over the account page. */
export const H14 = (): ScreenTable => ({
  controls: [
    ...allCovered(H12().controls),
    go(9, 'H12', '取消，回到账号', [0, 0, 390, 844]),
    go(10, 'H12', { text: '取消' }, [20, 762, 170, 48], { context: '退出登录？' }),
    go(11, 'H11a', { text: '退出登录' }, [202, 762, 168, 48], { context: '退出登录？' }),
  ],
  other: [{ n: 0, what: '（退出登录后转到订阅页）', kind: 'go', target: 'H57' }],
  bar: { 'tab.today': 5, 'tab.subs': 6, 'tab.saved': 7, 'tab.search': 8 },
})
