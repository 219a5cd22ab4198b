import { back, go, state, tabBar, table } from '../rows'

/** The account page. */
export const H12 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    state(1, 'sync.help', '同步哪些', [130, 142.67, 44, 44], {
      tip: '收藏的单词、订阅、每集进度在手机和电脑之间同步；收藏的句子默认只存在这台手机上。',
    }),
    state(2, 'lines.help', '同步什么', [206.62, 214, 44, 44], {
      tip: '只同步是哪个视频的第几句，不带原文。',
    }),
    state(3, 'lines', '同步 YouTube 的句子', [306, 214, 51, 44], {
      aria: { checked: false, role: 'switch' },
    }),
    go(4, 'signOut', 'H14', { text: '退出登录…' }, [16, 293, 358, 48]),
    ...tabBar(5, 'today'),
  ],
}))
