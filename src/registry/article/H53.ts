import { go, state, system, table, undrawn } from '../rows'
import { SITE } from '../samples'

/** An article, read aloud line by line. */
export const H53 = table(() => ({
  controls: [
    go(0, 'back', 'H52', { text: SITE }, [20, 142, 90, 24], { navigation: 'returnTo' }),
    go(1, 'points', 'H09b', { text: '口语点 7' }, [244, 54, 90, 44]),
    go(2, 'more', 'H53d', '更多', [338, 54, 44, 44]),
    system(3, 'origin', 'openUrl', { text: '原网页' }, [20, 184, 62, 44], {
      action: '原网页打不开',
    }),
    state(4, 'replay', '重听这句', [16, 714, 52, 52]),
    state(5, 'prev', '上一句', [89.5, 714, 52, 52]),
    go(6, 'pause', 'H53b', { demo: '暂停' }, [171, 716, 48, 48]),
    state(7, 'next', '下一句', [248.5, 714, 52, 52]),
    state(8, 'collect', { demo: '收藏这句' }, [322, 714, 52, 52], { aria: { pressed: false } }),
    state(9, 'repeat', { text: '复读' }, [71, 781, 61, 30], { aria: { pressed: false } }),
    state(10, 'repeat.count', { demo: '复读遍数：3 遍，点开改' }, [132, 781, 36, 30], {
      aria: { expanded: false },
    }),
    undrawn(11, 'speed', { text: '1.0×' }, [176, 773, 54.8, 44], { action: '示例只用 1.0× 朗读' }),
    state(12, 'mask', { text: '遮中文' }, [238.8, 773, 80, 44], { aria: { pressed: false } }),
  ],
  other: [
    { n: 0, what: '正在读的这句里的一个词', kind: 'state', target: null },
    { n: 1, what: '另外一句', kind: 'state', target: null },
    { n: 2, what: '长按正在读的这句', kind: 'go', target: 'H53c' },
  ],
}))
