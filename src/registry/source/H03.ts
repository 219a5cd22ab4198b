import { back, go, miniOpen, miniToggle, state, tabBar, table, undrawn } from '../rows'
import { EPISODE } from '../samples'

const EPISODES = { context: '单集' }

/** A subscribed podcast. */
export const H03 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'subscribed', 'H03b', { text: '已订阅' }, [128, 176, 87, 44]),
    state(3, 'desc.expand', { text: '展开' }, [16, 271, 36, 44], { aria: { expanded: false } }),
    state(4, 'desc.zh', { text: '看中文' }, [64, 271, 44, 44]),
    state(5, 'help.prepare', '什么时候准备', [178, 327, 44, 44], {
      context: '这个源的设置',
      tip: '你最近两周听过，App 自动打开了：新的一集先下载、转写好。',
    }),
    state(6, 'prepare', '新的一集自动准备', [310, 327, 51, 44], {
      context: '这个源的设置',
      aria: { checked: true, role: 'switch' },
    }),
    state(7, 'notify', '新内容提醒', [310, 380, 51, 44], {
      context: '这个源的设置',
      aria: { checked: false, role: 'switch' },
    }),
    state(8, 'ep131.stop', { demo: '停止下载 #131' }, [313, 504, 44, 44], EPISODES),
    go(9, 'ep130.play', 'H21', { demo: '播放 #130' }, [313, 593, 44, 44], EPISODES),
    go(10, 'ep129.resume', 'H05', { text: '接着转写' }, [33, 730, 64, 44], EPISODES),
    go(11, 'ep129.play', 'H63b', { demo: '接着播放 #129' }, [313, 694, 44, 44], EPISODES),
    go(12, 'ep128.saved', 'H42', { text: '收了 3 句' }, [33, 851, 68, 44], {
      context: '单集',
      navigation: 'toRoot',
    }),
    go(13, 'ep128.points', 'H09', { text: '口语点 47' }, [117, 851, 70, 44], EPISODES),
    go(14, 'ep128.play', 'H21', { demo: '接着播放 #128' }, [313, 812, 44, 44], EPISODES),
    state(15, 'ep127.download', { demo: '下载 #127' }, [313, 920, 44, 44], EPISODES),
    state(16, 'ep126.retry', { text: '重试' }, [279, 1009, 78, 44], EPISODES),
    miniToggle(17),
    ...tabBar(18, 'subs'),
    go(22, 'ep128.title', 'H48', { text: `#128 ${EPISODE}` }, [33, 784, 264, 21.67], EPISODES),
    miniOpen(23),
  ],
  other: [{ n: 0, what: '第一集的标题', kind: 'go', target: 'H48' }],
}))
