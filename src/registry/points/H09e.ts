import { back, go, state, tabBar, undrawn } from '../rows'
import type { ScreenTable } from '../types'

/** The speech points of a video, one of them marked as known. */
export const H09e = (): ScreenTable => ({
  controls: [
    back(0, '返回', [8, 54, 44, 44]),
    state(1, { text: '已播放（到 058）' }, [19, 161.67, 175, 44], {
      context: '范围',
      aria: { pressed: true },
    }),
    undrawn(2, { text: '全集' }, [196, 161.67, 175, 44], {
      context: '范围',
      aria: { pressed: false },
      action: '示例只有看过的这一段',
    }),
    go(3, 'H28c', { text: '速刷 2 个 · 约 1 分钟' }, [16, 207.67, 358, 44]),
    state(4, { text: '全部 3' }, [16, 251.67, 61.2, 44], {
      context: '按类别筛选',
      aria: { pressed: true },
    }),
    state(5, { text: '缩约 2' }, [85.2, 251.67, 77.2, 44], {
      context: '按类别筛选',
      aria: { pressed: false },
    }),
    state(6, { text: '流行语 1' }, [170.41, 251.67, 89.2, 44], {
      context: '按类别筛选',
      aria: { pressed: false },
    }),
    go(7, 'H55', { text: 'ちゃって→てしまって' }, [33, 343.36, 244, 23], { context: '口语缩约' }),
    go(8, 'H09c', { demo: '撤回熟了：ちゃって 放回速刷' }, [329, 334.36, 36, 44], {
      context: '口语缩约',
    }),
    go(9, 'H55', { demo: '到第 058 句' }, [33, 387.7, 47.6, 44], { context: '口语缩约' }),
    go(10, 'H55', { text: 'ん→の' }, [33, 448.7, 297.6, 23], { context: '口语缩约' }),
    go(11, 'H55', { demo: '到第 058 句' }, [33, 493.03, 47.6, 44], { context: '口语缩约' }),
    go(12, 'H55', { text: 'めっちゃ→とても' }, [33, 597.73, 297.6, 23], { context: '流行语' }),
    go(13, 'H55', { demo: '到第 058 句' }, [33, 642.06, 47.6, 44], { context: '流行语' }),
    state(14, { demo: '继续播放' }, [325, 704, 44, 44], { context: '暂停在第 058 句' }),
    ...tabBar(15, 'subs'),
    go(19, 'H55', { demo: '回到视频，第 058 句' }, [12, 700, 316, 54]),
  ],
  bar: { 'tab.today': 15, 'tab.subs': 16, 'tab.saved': 17, 'tab.search': 18 },
  ellipsis: [
    '（一不小心）……了',
    '「の」说快了变成「ん」：なんだ＝なのだ',
    '非常；超。原来是关西话，现在年轻人到处都说',
    'きのう スーパーで めっちゃ かいすぎちゃって、れいぞうこ パンパンなんだよね。',
  ],
})
