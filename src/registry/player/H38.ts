import { back, go, state } from '../rows'
import { EPISODE, SHOWS } from '../samples'
import type { ScreenTable } from '../types'

/** The player with the Chinese lines masked. */
export const H38 = (): ScreenTable => ({
  controls: [
    back(0, '收起播放页', [8, 54, 44, 44]),
    go(1, 'H18', '外观设置', [294, 54, 44, 44]),
    go(2, 'H23', '文稿', [338, 54, 44, 44]),
    state(3, '中文行和其实遮住了，点一下看这一句', [77, 346, 284, 107], { context: '当前句' }),
    go(4, 'H22', '正在读第 ④ 个口语点，点一下停在这句看全部', [16, 474, 358, 40]),
    state(5, '重听这句', [16, 676, 52, 52]),
    state(6, '上一句', [89.5, 676, 52, 52]),
    go(7, 'H22', '暂停', [171, 678, 48, 48]),
    state(8, '下一句', [248.5, 676, 52, 52]),
    state(9, '收藏这句', [322, 676, 52, 52], { aria: { pressed: false } }),
    state(10, { text: '自动暂停' }, [21.1, 735, 91, 44], { aria: { pressed: false } }),
    state(11, { text: '复读' }, [121.1, 743, 61, 30], { aria: { pressed: false } }),
    go(12, 'H36', '复读遍数：3 遍，点开改', [182.1, 743, 36, 30], { aria: { expanded: false } }),
    go(13, 'H37', '语速 0.9×，点开调', [227.1, 735, 54.8, 44], { aria: { expanded: false } }),
    go(14, 'H21', '遮住中文行，点一下看', [289.9, 735, 79, 44], { aria: { current: true } }),
    go(15, 'H65', '学习模式：学习流、练习、听写，点开选', [149.5, 773, 91, 44], {
      aria: { expanded: false },
    }),
  ],
  ellipsis: [EPISODE, SHOWS.yurutto, '「先……好」「……着备用」「就这样放着」'],
})
