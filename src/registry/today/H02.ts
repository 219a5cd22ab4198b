import { go, state, table } from '../rows'
import { SHOWS } from '../samples'

const SHOW = { context: '推荐节目' }
const SUBSCRIBE = { ...SHOW, navigation: 'openGate' } as const

/** The today page before the first subscription. */
export const H02 = table(() => ({
  controls: [
    go(0, 'settings', 'H11a', '设置', [338, 54, 44, 44]),
    go(1, 'sample', 'H21', '播放示范', [309, 163, 48, 48], { context: '示范' }),
    go(2, 'move', 'H56b', { text: '从别的 App 搬订阅' }, [17, 241, 356, 56], {
      context: '添加订阅',
      navigation: 'openGate',
    }),
    go(3, 'search', 'H04', { text: '搜索，或贴链接' }, [17, 297, 356, 56], { context: '添加订阅' }),
    go(4, 'level', 'H13', { text: '改水平' }, [324, 366, 54, 44]),
    go(5, 'rec.0.sub', 'H56', { demo: `订阅 ${SHOWS.yurutto}` }, [283, 425, 74, 44], SUBSCRIBE),
    go(6, 'rec.1.sub', 'H56', { demo: `订阅 ${SHOWS.tonari}` }, [283, 498, 74, 44], SUBSCRIBE),
    go(7, 'rec.2.sub', 'H56', { demo: `订阅 ${SHOWS.kansaiken}` }, [283, 571, 74, 44], SUBSCRIBE),
    state(8, 'tab.today', { text: '今天' }, [21, 765, 89.33, 48], {
      context: '主导航',
      aria: { current: true },
    }),
    // Without subscriptions, the tab asks the user to sign in instead.
    go(9, 'tab.subs', 'H56b', { text: '订阅' }, [114.33, 765, 97.33, 48], {
      context: '主导航',
      navigation: 'openGate',
    }),
    go(10, 'tab.saved', 'H42', { text: '收藏' }, [211.67, 765, 97.33, 48], { context: '主导航' }),
    go(11, 'tab.search', 'H04', '搜索', [322, 762, 56, 56]),
    go(12, 'rec.0.open', 'H03', { text: `${SHOWS.yurutto}N3` }, [93, 425.5, 178, 21.67], SHOW),
    go(13, 'rec.1.open', 'H03', { text: `${SHOWS.tonari}N3` }, [93, 498.5, 178, 21.67], SHOW),
    go(14, 'rec.2.open', 'H03', { text: `${SHOWS.kansaiken}N3` }, [93, 571.5, 178, 21.67], SHOW),
  ],
  ellipsis: [
    SHOWS.yurutto,
    '学习者向 · 慢速闲聊 · 每周一期',
    SHOWS.tonari,
    '两人闲聊 · 每周两期',
    SHOWS.kansaiken,
    '关西腔多 · 每期 20 分',
  ],
}))
