import { go, miniOpen, miniToggle, state, tabBar, table, undrawn } from '../rows'
import { SHOWS } from '../samples'

/** Saved lines with their line numbers. */
const SAVED = [
  ['086', 'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。'],
  ['084', 'わたしなら、ふたつへんじで さんかしちゃう。'],
  ['055', 'もう ゆうがたやで。あかんわ。'],
] as const

/** An episode that is ready to be studied. */
export const H48 = table(() => ({
  controls: [
    go(0, 'back', 'H03', { text: SHOWS.yurutto }, [95, 54, 200, 44], { navigation: 'returnTo' }),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'play', 'H21', { text: '接着听 · 剩 21 分' }, [16, 190, 168, 44]),
    go(3, 'points', 'H09', { text: '口语点 47' }, [16, 244, 100, 44]),
    go(4, 'transcript', 'H23', '文稿', [338, 244, 44, 44]),
    go(5, 'savedBook', 'H42', { text: '在收藏里看' }, [300, 352, 74, 44], {
      context: '这集收的句子',
      navigation: 'toRoot',
    }),
    state(6, 'desc.expand', { text: '展开' }, [64, 716, 36, 44], { context: '简介' }),
    state(7, 'desc.zh', { text: '看中文' }, [16, 716, 44, 44], { context: '简介' }),
    miniToggle(8),
    ...tabBar(9, 'subs'),
    ...SAVED.map(([number, text], row) =>
      go(13 + row, `line.${number}`, 'H22', { text }, [61, 393 + row * 57.25, 312, 57.25], {
        context: '这集收的句子',
      }),
    ),
    miniOpen(16),
  ],
  other: [{ n: 0, what: '没有文稿时的播放键', kind: 'go', target: 'H05' }],
}))
