import { back, go, state, tabBar, table } from '../rows'
import { SHOWS } from '../samples'

const NEW = { context: '能订的新节目' }

/** The search page with results. */
export const H04 = table(() => ({
  controls: [
    state(0, 'clear', '清空', [290, 60, 32, 32]),
    back(1, 'cancel', { text: '取消' }, [342, 54, 32, 44]),
    go(2, 'stat', 'H09', { text: '关西腔的说法，订阅里出现了 23 次' }, [17, 147, 356, 49], {
      context: '我订阅里的',
    }),
    go(
      3,
      'match.0',
      'H22',
      { text: '関西の友だちと話すと、すぐうつるんだよね。' },
      [17, 196, 356, 68],
      { context: '我订阅里的' },
    ),
    go(4, 'match.1', 'H55', { text: '実家に帰ったら関西弁が戻った' }, [17, 264, 356, 67], {
      context: '我订阅里的',
    }),
    state(5, 'show.0.add', { text: '订阅' }, [281, 393, 76, 44], NEW),
    state(6, 'show.1.add', { text: '订阅' }, [281, 462, 76, 44], NEW),
    ...tabBar(7, 'today').slice(0, 3),
    state(10, 'tab.search', '搜索', [322, 762, 56, 56], { aria: { current: true } }),
    go(11, 'show.0', 'H03', { text: '関西弁で話そう' }, [89, 395, 180, 21.67], NEW),
    go(12, 'show.1', 'H03', { text: '大阪のおばちゃんラジオ' }, [89, 464, 180, 21.67], NEW),
    go(13, 'show.2', 'H03', { text: SHOWS.kansaiken }, [89, 533, 180, 21.67], NEW),
  ],
  texts: { placeholders: ['搜标题、句子和新节目'] },
}))
