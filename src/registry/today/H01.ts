import { go, miniOpen, miniToggle, state, tabBar } from '../rows'
import { EPISODE } from '../samples'
import type { ScreenTable } from '../types'

/** The today page as a list: what goes on, and what is new. */
export const H01 = (): ScreenTable => ({
  controls: [
    state(0, '列表', [241, 54, 44, 44], {
      context: '视图',
      aria: { role: 'radio', pressed: true },
    }),
    go(1, 'H64', '瀑布流', [287, 54, 44, 44], {
      context: '视图',
      aria: { role: 'radio', pressed: false },
    }),
    go(2, 'H11', '设置', [338, 54, 44, 44]),
    go(3, 'H21', `接着听 ${EPISODE}`, [319, 172, 44, 44], { context: '接着听、读、看' }),
    go(4, 'H53', '接着读 湯上がりのコーヒー牛乳', [319, 267, 44, 44], {
      context: '接着听、读、看',
    }),
    go(5, 'H55', '接着看 東京ひとり暮らしの一週間', [319, 362, 44, 44], {
      context: '接着听、读、看',
    }),
    go(6, 'H24', { text: '开始精听' }, [255, 451, 102, 44], { context: '新收的句子' }),
    go(7, 'H62', { text: '全部标为已读' }, [266, 508, 112, 44]),
    go(8, 'H48', { text: '新しい部屋の話' }, [17, 580, 356, 87], { context: '未读' }),
    go(9, 'H48', { text: '冷蔵庫のプリン、食べたの誰？' }, [17, 667, 356, 87], { context: '未读' }),
    go(10, 'H59', { text: '業務スーパーで一週間分まとめ買い' }, [17, 754, 356, 87], {
      context: '未读',
    }),
    go(11, 'H53', { text: 'ベランダで朝ごはん' }, [17, 841, 356, 87], { context: '未读' }),
    go(12, 'H48', { text: '10月25日（土）のニュース' }, [17, 928, 356, 86], { context: '未读' }),
    go(13, 'H48', { text: 'お好み焼きは、おかずか？' }, [17, 1043, 356, 86], { context: '未读' }),
    miniToggle(14),
    ...tabBar(15, 'today', { atRoot: true }),
    miniOpen(19),
  ],
  bar: { 'tab.today': 15, 'tab.subs': 16, 'tab.saved': 17, 'tab.search': 18 },
  mini: { 'mini.toggle': 14, 'mini.open': 19 },
})
