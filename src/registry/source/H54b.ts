import { allCovered, go } from '../rows'
import { CHANNEL } from '../samples'
import type { ScreenTable } from '../types'
import { H54 } from './H54'

/** The question before unsubscribing from a channel. */
export const H54b = (): ScreenTable => ({
  controls: [
    ...allCovered(H54().controls.slice(0, 10)),
    go(10, 'H54', `取消，回到${CHANNEL}`, [0, 0, 390, 844]),
    go(11, 'H54', { text: '取消' }, [20, 762, 170, 48], { context: `退订「${CHANNEL}」？` }),
    go(12, 'H49', { text: '退订' }, [202, 762, 168, 48], { context: `退订「${CHANNEL}」？` }),
    ...allCovered(H54().controls.slice(10), 3),
  ],
  bar: { 'tab.today': 6, 'tab.subs': 7, 'tab.saved': 8, 'tab.search': 9 },
  mini: { 'mini.toggle': 5, 'mini.open': 18 },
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
})
