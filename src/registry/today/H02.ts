import { go, state } from '../rows'
import { SHOWS } from '../samples'
import type { ScreenTable } from '../types'

/** The today page before the first subscription. */
export const H02 = (): ScreenTable => ({
  controls: [
    go(0, 'H11a', '设置', [338, 54, 44, 44]),
    go(1, 'H21', '播放示范', [309, 163, 48, 48], { context: '示范' }),
    go(2, 'H56b', { text: '从别的 App 搬订阅' }, [17, 241, 356, 56], { context: '添加订阅' }),
    go(3, 'H04', { text: '搜索，或贴链接' }, [17, 297, 356, 56], { context: '添加订阅' }),
    go(4, 'H13', { text: '改水平' }, [324, 366, 54, 44]),
    go(5, 'H56', { demo: `订阅 ${SHOWS.yurutto}` }, [283, 425, 74, 44], { context: '推荐节目' }),
    go(6, 'H56', { demo: `订阅 ${SHOWS.tonari}` }, [283, 498, 74, 44], { context: '推荐节目' }),
    go(7, 'H56', { demo: `订阅 ${SHOWS.kansaiken}` }, [283, 571, 74, 44], { context: '推荐节目' }),
    state(8, { text: '今天' }, [21, 765, 89.33, 48], {
      context: '主导航',
      aria: { current: true },
    }),
    // With nothing subscribed, the tab asks to sign in instead.
    go(9, 'H56b', { text: '订阅' }, [114.33, 765, 97.33, 48], { context: '主导航' }),
    go(10, 'H42', { text: '收藏' }, [211.67, 765, 97.33, 48], { context: '主导航' }),
    go(11, 'H04', '搜索', [322, 762, 56, 56]),
    go(12, 'H03', { text: `${SHOWS.yurutto}N3` }, [93, 425.5, 178, 21.67], { context: '推荐节目' }),
    go(13, 'H03', { text: `${SHOWS.tonari}N3` }, [93, 498.5, 178, 21.67], { context: '推荐节目' }),
    go(14, 'H03', { text: `${SHOWS.kansaiken}N3` }, [93, 571.5, 178, 21.67], {
      context: '推荐节目',
    }),
  ],
  bar: { 'tab.today': 8, 'tab.subs': 9, 'tab.saved': 10, 'tab.search': 11 },
  ellipsis: [
    SHOWS.yurutto,
    '学习者向 · 慢速闲聊 · 每周一期',
    SHOWS.tonari,
    '两人闲聊 · 每周两期',
    SHOWS.kansaiken,
    '关西腔多 · 每期 20 分',
  ],
})
