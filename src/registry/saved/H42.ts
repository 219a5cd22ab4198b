import { go, miniOpen, miniToggle, state, tabBar, table } from '../rows'

const FRESH = [
  'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  'もう ゆうがたやで。あかんわ。',
  'わたしなら、ふたつへんじで さんかしちゃう。',
]
const CHIPS = [
  ['all', '全部 4', 16, 61.2],
  ['kansai', '关西 2', 85.2, 77.2],
  ['shukuyaku', '缩约 1', 170.4, 77.2],
  ['zokugo', '流行语 1', 255.6, 89.2],
] as const
const SEEN = [
  ['H33', 'マジ？ぎょうしゃは きょう くる はずだったのに。', 586],
  ['H22', 'いつも みっかぼうずやねん。', 745],
  ['H22', 'ジム、まだ つづいてんの？', 851],
  ['H22', 'しゃあないやろ、からだ バキバキやねん。', 957],
] as const

/** The saved lines: first the new ones, then those that the user has looked at since. */
export const H42 = table(() => ({
  controls: [
    go(0, 'write', 'H46', { text: '写卡片' }, [301, 54, 81, 44]),
    state(1, 'book.lines', { text: '句子' }, [19, 140, 88, 44], {
      context: '收藏的种类',
      aria: { role: 'radio', pressed: true },
    }),
    go(2, 'book.words', 'H43', { text: '单词' }, [109, 140, 96, 44], {
      context: '收藏的种类',
      aria: { role: 'radio', pressed: false },
    }),
    state(3, 'help', '句子存在哪', [338, 140, 44, 44], {
      tip: '只存在这台手机上；YouTube 的句子能开同步。',
    }),
    go(4, 'listen', 'H24', { text: '开始精听' }, [270, 192, 104, 44]),
    state(5, 'fresh.more', { text: '还有 3 句' }, [17, 408.75, 356, 44], { context: '新收的句子' }),
    ...CHIPS.map(([cat, text, x, w], chip) =>
      state(6 + chip, `cat.${cat}`, { text }, [x, 493, w, 44], {
        context: '看过的',
        aria: { pressed: chip === 0 },
      }),
    ),
    ...SEEN.flatMap(([target, text, y], row) => [
      go(10 + row * 2, `seen.${row}.card`, 'H44', '做分享卡', [29, y + 50, 44, 44], {
        context: '看过的',
      }),
      go(11 + row * 2, `seen.${row}.open`, target, { text }, [73, y, 300, 106], {
        context: '看过的',
      }),
    ]),
    miniToggle(18),
    ...tabBar(19, 'saved', { atRoot: true }),
    ...FRESH.map((text, row) =>
      go(23 + row, `fresh.${row}`, 'H24', { text }, [17, 237 + row * 57.25, 356, 57.25], {
        context: '新收的句子',
      }),
    ),
    miniOpen(26),
  ],
  other: [{ n: 0, what: '长按第一句新收的', kind: 'go', target: 'H42b' }],
}))
