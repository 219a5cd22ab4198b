import { back, go, miniOpen, miniToggle, state, tabBar, table, undrawn } from '../rows'

const VIDEOS = [
  ['gyomu', '業務スーパーで一週間分まとめ買い', 319.83],
  ['tokyo-week', '東京ひとり暮らしの一週間', 396],
  ['roomtour', '【ルームツアー】6畳ワンルーム', 504.5],
  ['jikka', '実家に帰ったら関西弁が戻った', 587.5],
  ['nabe', 'ひとり鍋、三日つづけてみた', 663.67],
] as const

/** A subscribed YouTube channel. */
export const H54 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'subscribed', 'H54b', { text: '已订阅' }, [112, 151.33, 87, 44], { tip: '退订…' }),
    state(3, 'notify', '新内容提醒', [310, 207.83, 51, 44], {
      context: '这个源的设置',
      aria: { checked: false, role: 'switch' },
    }),
    state(4, 'help.list', '视频有哪些限制', [337, 259.17, 44, 44], {
      tip: '有没有日语字幕，打开视频才知道：打开时才拿字幕，不提前准备。只能在 App 里看，不能锁屏听，也不能下载。',
    }),
    miniToggle(5),
    ...tabBar(6, 'subs'),
    ...VIDEOS.map(([id, text, y], row) =>
      go(10 + row, `${id}.title`, 'H59', { text }, [149, y, 196, 21.67], { context: '视频' }),
    ),
    miniOpen(15),
  ],
  ellipsis: [
    '業務スーパーで一週間分まとめ買い',
    '今天 · 15 分',
    '東京ひとり暮らしの一週間',
    '3 天前 · 13 分',
    '看到 4:12',
    '【ルームツアー】6畳ワンルーム',
    '1 周前 · 10 分',
    '実家に帰ったら関西弁が戻った',
    '2 周前 · 11 分',
    'ひとり鍋、三日つづけてみた',
    '3 周前 · 9 分',
    '看完了',
    'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  ],
}))
