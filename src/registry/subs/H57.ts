import { go, table } from '../rows'
import { subscriptions } from './H49'

/** The subscriptions tab after signing out. The list no longer updates. */
export const H57 = table(() => ({
  controls: [
    go(0, 'add', 'H56b', '添加订阅', [338, 54, 44, 44], { navigation: 'openGate' }),
    go(1, 'login', 'H39', { text: '登录' }, [303, 175.33, 58, 44], { context: '退出登录了' }),
    ...subscriptions(2, 240.33),
  ],
}))
