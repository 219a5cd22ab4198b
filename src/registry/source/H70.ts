import { back, go, miniOpen, miniToggle, system, tabBar, table, undrawn } from '../rows'

/** A folder of videos on the phone. */
export const H70 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'shitamachi-2.title', 'H33', { text: '第 2 集' }, [149, 355.33, 196, 21.67], {
      context: '集',
    }),
    system(
      3,
      'shitamachi-4.pickSubs',
      'undrawn',
      { demo: '给第 4 集选字幕文件' },
      [295, 558.5, 62, 44],
      {
        context: '集',
        action: '选字幕文件（系统文件选择器）',
      },
    ),
    miniToggle(4),
    ...tabBar(5, 'subs'),
    miniOpen(9),
  ],
  ellipsis: [
    '第 1 集',
    '第 2 集',
    '第 3 集',
    '第 4 集',
    '第 5 集',
    'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  ],
}))
