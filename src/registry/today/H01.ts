import { go, miniOpen, miniToggle, tabBar, table } from '../rows'
import { todayTop, unfinished } from './controls'

const UNREAD = [
  ['H48', '新しい部屋の話', 580],
  ['H48', '冷蔵庫のプリン、食べたの誰？', 667],
  ['H59', '業務スーパーで一週間分まとめ買い', 754],
  ['H53', 'ベランダで朝ごはん', 841],
  ['H48', '10月25日（土）のニュース', 928],
  ['H48', 'お好み焼きは、おかずか？', 1043],
] as const

/** The today page as a list: unfinished items, then new ones. */
export const H01 = table(() => ({
  controls: [
    ...todayTop('list'),
    ...unfinished(3),
    go(7, 'markAllRead', 'H62', { text: '全部标为已读' }, [266, 508, 112, 44]),
    ...UNREAD.map(([target, text, y], row) =>
      go(8 + row, `unread.${row}`, target, { text }, [17, y, 356, 87], { context: '未读' }),
    ),
    miniToggle(14),
    ...tabBar(15, 'today', { atRoot: true }),
    miniOpen(19),
  ],
}))
