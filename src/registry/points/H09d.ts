import { back, go, miniOpen, miniToggle, state, tabBar } from '../rows'
import type { ScreenTable } from '../types'

/** The speech points of a whole article. */
export const H09d = (): ScreenTable => ({
  controls: [
    back(0, '返回', [8, 54, 44, 44]),
    go(1, 'H09b', { text: '已读（到 02）' }, [19, 161.67, 175, 44]),
    state(2, { text: '全篇' }, [196, 161.67, 175, 44], { aria: { pressed: true } }),
    go(3, 'H28b', { text: '速刷 4 个 · 约 1 分钟' }, [16, 207.67, 358, 44]),
    state(4, { text: '全部 7' }, [16, 251.67, 61.2, 44], {
      context: '按类别筛选',
      aria: { pressed: true },
    }),
    state(5, { text: '缩约 6' }, [85.2, 251.67, 77.2, 44], {
      context: '按类别筛选',
      aria: { pressed: false },
    }),
    state(6, { text: '流行语 1' }, [170.41, 251.67, 89.2, 44], {
      context: '按类别筛选',
      aria: { pressed: false },
    }),
    go(7, 'H53b', { text: 'ん→の' }, [33, 343.36, 297.6, 23], { context: '口语缩约' }),
    go(8, 'H53b', { demo: '到第 02 句' }, [33, 387.7, 40.4, 44], { context: '口语缩约' }),
    go(9, 'H53b', { demo: '到第 04 句' }, [81.4, 387.7, 40.4, 44], { context: '口语缩约' }),
    go(10, 'H53b', { demo: '到第 06 句' }, [129.8, 387.7, 40.4, 44], { context: '口语缩约' }),
    go(11, 'H53b', { text: 'てる→ている' }, [33, 448.7, 297.6, 23], { context: '口语缩约' }),
    go(12, 'H53b', { demo: '到第 01 句' }, [33, 493.03, 40.4, 44], { context: '口语缩约' }),
    go(13, 'H53b', { demo: '到第 06 句' }, [81.4, 493.03, 40.4, 44], { context: '口语缩约' }),
    go(14, 'H53b', { text: 'ちゃう→てしまう' }, [33, 554.03, 297.6, 23], { context: '口语缩约' }),
    go(15, 'H53b', { demo: '到第 02 句' }, [33, 598.36, 40.4, 44], { context: '口语缩约' }),
    go(16, 'H53b', { text: 'めっちゃ→とても' }, [33, 703.06, 297.6, 23], { context: '流行语' }),
    go(17, 'H53b', { demo: '到第 01 句' }, [33, 747.4, 40.4, 44], { context: '流行语' }),
    miniToggle(18),
    ...tabBar(19, 'subs'),
    miniOpen(23),
  ],
  bar: { 'tab.today': 19, 'tab.subs': 20, 'tab.saved': 21, 'tab.search': 22 },
  mini: { 'mini.toggle': 18, 'mini.open': 23 },
  ellipsis: [
    '「の」说快了变成「ん」：なんだ＝なのだ',
    '进行中或持续状态：「正在……」「……着」',
    '「……掉了」「一下子就……了」',
    '非常；超。原来是关西话，现在年轻人到处都说',
    'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  ],
})
