import { back, go, miniOpen, miniToggle, state, tabBar, table } from '../rows'
import { CHOSEN, NOT_CHOSEN, SHORT, SLANG } from './contexts'

/** The speech points in the part of an article that was read. */
export const H09b = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    state(1, 'scope.played', { text: '已读（到 02）' }, [19, 161.67, 175, 44], {
      aria: { pressed: true },
    }),
    go(2, 'scope.all', 'H09d', { text: '全篇' }, [196, 161.67, 175, 44]),
    go(3, 'quick', 'H28b', { text: '速刷 4 个 · 约 1 分钟' }, [16, 207.67, 358, 44]),
    state(4, 'filter.all', { text: '全部 4' }, [16, 251.67, 61.2, 44], CHOSEN),
    state(5, 'filter.shukuyaku', { text: '缩约 3' }, [85.2, 251.67, 77.2, 44], NOT_CHOSEN),
    state(6, 'filter.zokugo', { text: '流行语 1' }, [170.41, 251.67, 89.2, 44], NOT_CHOSEN),
    go(7, 'shukuyaku.teru', 'H53b', { text: 'てる→ている' }, [33, 343.36, 297.6, 23], SHORT),
    go(8, 'shukuyaku.teru@1', 'H53b', { demo: '到第 01 句' }, [33, 387.7, 40.4, 44], SHORT),
    go(9, 'shukuyaku.n-no', 'H53b', { text: 'ん→の' }, [33, 448.7, 297.6, 23], SHORT),
    go(10, 'shukuyaku.n-no@2', 'H53b', { demo: '到第 02 句' }, [33, 493.03, 40.4, 44], SHORT),
    go(11, 'shukuyaku.chau', 'H53b', { text: 'ちゃう→てしまう' }, [33, 554.03, 297.6, 23], SHORT),
    go(12, 'shukuyaku.chau@2', 'H53b', { demo: '到第 02 句' }, [33, 598.36, 40.4, 44], SHORT),
    go(13, 'zokugo.meccha', 'H53b', { text: 'めっちゃ→とても' }, [33, 703.06, 297.6, 23], SLANG),
    go(14, 'zokugo.meccha@1', 'H53b', { demo: '到第 01 句' }, [33, 747.4, 40.4, 44], SLANG),
    miniToggle(15),
    ...tabBar(16, 'subs'),
    miniOpen(20),
  ],
  ellipsis: [
    '进行中或持续状态：「正在……」「……着」',
    '「の」说快了变成「ん」：なんだ＝なのだ',
    '「……掉了」「一下子就……了」',
    '非常；超。原来是关西话，现在年轻人到处都说',
    'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  ],
}))
