import { go } from '../rows'
import type { ScreenTable } from '../types'
import { subscriptions } from './H49'

/** The same after a sign-out: the list stands still. */
export function H57(): ScreenTable {
  const list = subscriptions(2, 240.33)
  return {
    ...list,
    controls: [
      go(0, 'H56b', '添加订阅', [338, 54, 44, 44]),
      go(1, 'H39', { text: '登录' }, [303, 175.33, 58, 44], { context: '退出登录了' }),
      ...list.controls,
    ],
  }
}
