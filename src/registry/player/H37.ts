import { back, go, state } from '../rows'
import { EPISODE, SHOWS } from '../samples'
import type { ScreenTable } from '../types'

/** The player with the speeds open. */
export const H37 = (): ScreenTable => ({
  controls: [
    back(0, '收起播放页', [8, 54, 44, 44]),
    go(1, 'H18', '外观设置', [294, 54, 44, 44]),
    go(2, 'H23', '文稿', [338, 54, 44, 44]),
    state(3, '怎么听出来', [318, 395, 44, 44], { context: '当前句' }),
    go(4, 'H22', '正在读第 ④ 个口语点，点一下停在这句看全部', [16, 474, 358, 40]),
    go(5, 'H21', '语速 0.5 倍', [33, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(6, 'H21', '语速 0.75 倍', [73.5, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(7, 'H21', '语速 0.9 倍', [114, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(8, 'H21', '语速 1 倍', [154.5, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(9, 'H21', '语速 1.25 倍', [195, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(10, 'H21', '语速 1.5 倍', [235.5, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(11, 'H21', '语速 2 倍', [276, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    go(12, 'H21', '语速 2.5 倍', [316.5, 585, 40.5, 58], {
      context: '语速 › 语速',
      aria: { role: 'option' },
    }),
    state(13, '重听这句', [16, 676, 52, 52]),
    state(14, '上一句', [89.5, 676, 52, 52]),
    go(15, 'H22', '暂停', [171, 678, 48, 48], { context: '复读 3 遍，正在第 2 遍' }),
    state(16, '下一句', [248.5, 676, 52, 52]),
    state(17, '已收藏', [322, 676, 52, 52], { aria: { pressed: true } }),
    state(18, { text: '自动暂停' }, [21.1, 735, 91, 44], { aria: { pressed: false } }),
    state(19, { text: '复读' }, [121.1, 743, 61, 30], { aria: { pressed: true } }),
    go(20, 'H36', '复读遍数：3 遍，点开改', [182.1, 743, 36, 30], { aria: { expanded: false } }),
    go(21, 'H21', '语速 0.9×，点一下收起', [227.1, 735, 54.8, 44], { aria: { expanded: true } }),
    go(22, 'H38', '遮住中文行，点一下看', [289.9, 735, 79, 44]),
    go(23, 'H65', '学习模式：学习流、练习、听写，点开选', [149.5, 773, 91, 44], {
      aria: { expanded: false },
    }),
  ],
  ellipsis: [EPISODE, SHOWS.yurutto, '「先……好」「……着备用」「就这样放着」'],
})
