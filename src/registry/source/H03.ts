import { back, go, miniOpen, miniToggle, state, tabBar, undrawn } from '../rows'
import { EPISODE } from '../samples'
import type { ScreenTable } from '../types'

/** A subscribed podcast. */
export const H03 = (): ScreenTable => ({
  controls: [
    back(0, '返回', [8, 54, 44, 44]),
    undrawn(1, '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'H03b', { text: '已订阅' }, [128, 176, 87, 44]),
    state(3, { text: '展开' }, [16, 271, 36, 44], { aria: { expanded: false } }),
    state(4, { text: '看中文' }, [64, 271, 44, 44]),
    state(5, '什么时候准备', [178, 327, 44, 44], {
      context: '这个源的设置',
      tip: '你最近两周听过，App 自动打开了：新的一集先下载、转写好。',
    }),
    state(6, '新的一集自动准备', [310, 327, 51, 44], {
      context: '这个源的设置',
      aria: { checked: true, role: 'switch' },
    }),
    state(7, '新内容提醒', [310, 380, 51, 44], {
      context: '这个源的设置',
      aria: { checked: false, role: 'switch' },
    }),
    state(8, { demo: '停止下载 #131' }, [313, 504, 44, 44], { context: '单集' }),
    go(9, 'H21', { demo: '播放 #130' }, [313, 593, 44, 44], { context: '单集' }),
    go(10, 'H05', { text: '接着转写' }, [33, 730, 64, 44], { context: '单集' }),
    go(11, 'H63b', { demo: '接着播放 #129' }, [313, 694, 44, 44], { context: '单集' }),
    go(12, 'H42', { text: '收了 3 句' }, [33, 851, 68, 44], { context: '单集' }),
    go(13, 'H09', { text: '口语点 47' }, [117, 851, 70, 44], { context: '单集' }),
    go(14, 'H21', { demo: '接着播放 #128' }, [313, 812, 44, 44], { context: '单集' }),
    state(15, { demo: '下载 #127' }, [313, 920, 44, 44], { context: '单集' }),
    state(16, { text: '重试' }, [279, 1009, 78, 44], { context: '单集' }),
    miniToggle(17),
    ...tabBar(18, 'subs'),
    go(22, 'H48', { text: `#128 ${EPISODE}` }, [33, 784, 264, 21.67], { context: '单集' }),
    miniOpen(23),
  ],
  other: [{ n: 0, what: '第一集的标题', kind: 'go', target: 'H48' }],
  bar: { 'tab.today': 18, 'tab.subs': 19, 'tab.saved': 20, 'tab.search': 21 },
  mini: { 'mini.toggle': 17, 'mini.open': 23 },
})
