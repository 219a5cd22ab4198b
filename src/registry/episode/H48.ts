import { go, miniOpen, miniToggle, state, tabBar, undrawn } from '../rows'
import { SHOWS } from '../samples'
import type { ScreenTable } from '../types'

/** An episode that is ready to be studied. */
export const H48 = (): ScreenTable => ({
  controls: [
    go(0, 'H03', { text: SHOWS.yurutto }, [95, 54, 200, 44]),
    undrawn(1, '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'H21', { text: '接着听 · 剩 21 分' }, [16, 190, 168, 44]),
    go(3, 'H09', { text: '口语点 47' }, [16, 244, 100, 44]),
    go(4, 'H23', '文稿', [338, 244, 44, 44]),
    go(5, 'H42', { text: '在收藏里看' }, [300, 352, 74, 44], { context: '这集收的句子' }),
    state(6, { text: '展开' }, [64, 716, 36, 44], { context: '简介' }),
    state(7, { text: '看中文' }, [16, 716, 44, 44], { context: '简介' }),
    miniToggle(8),
    ...tabBar(9, 'subs'),
    ...[
      'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
      'わたしなら、ふたつへんじで さんかしちゃう。',
      'もう ゆうがたやで。あかんわ。',
    ].map((text, row) =>
      go(13 + row, 'H22', { text }, [61, 393 + row * 57.25, 312, 57.25], {
        context: '这集收的句子',
      }),
    ),
    miniOpen(16),
  ],
  other: [{ n: 0, what: '没有文稿时的播放键', kind: 'go', target: 'H05' }],
  bar: { 'tab.today': 9, 'tab.subs': 10, 'tab.saved': 11, 'tab.search': 12 },
  mini: { 'mini.toggle': 8, 'mini.open': 16 },
})
