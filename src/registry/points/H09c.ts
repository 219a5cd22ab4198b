import { back, go, state, tabBar, table, undrawn } from '../rows'
import { CHOSEN, NOT_CHOSEN, SHORT, SLANG } from './contexts'

/** The speech points of a video, none of them marked as known. */
export const H09c = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    state(1, 'scope.played', { text: '已播放（到 058）' }, [19, 161.67, 175, 44], {
      context: '范围',
      aria: { pressed: true },
    }),
    undrawn(2, 'scope.all', { text: '全集' }, [196, 161.67, 175, 44], {
      context: '范围',
      aria: { pressed: false },
      action: '示例只有看过的这一段',
    }),
    go(3, 'quick', 'H28c', { text: '速刷 3 个 · 约 1 分钟' }, [16, 207.67, 358, 44]),
    state(4, 'filter.all', { text: '全部 3' }, [16, 251.67, 61.2, 44], CHOSEN),
    state(5, 'filter.shukuyaku', { text: '缩约 2' }, [85.2, 251.67, 77.2, 44], NOT_CHOSEN),
    state(6, 'filter.zokugo', { text: '流行语 1' }, [170.41, 251.67, 89.2, 44], NOT_CHOSEN),
    go(
      7,
      'shukuyaku.chatte',
      'H55',
      { text: 'ちゃって→てしまって' },
      [33, 343.36, 297.6, 23],
      SHORT,
    ),
    go(8, 'shukuyaku.chatte@58', 'H55', { demo: '到第 058 句' }, [33, 387.7, 47.6, 44], SHORT),
    go(9, 'shukuyaku.n-no', 'H55', { text: 'ん→の' }, [33, 448.7, 297.6, 23], SHORT),
    go(10, 'shukuyaku.n-no@58', 'H55', { demo: '到第 058 句' }, [33, 493.03, 47.6, 44], SHORT),
    go(11, 'zokugo.meccha', 'H55', { text: 'めっちゃ→とても' }, [33, 597.73, 297.6, 23], SLANG),
    go(12, 'zokugo.meccha@58', 'H55', { demo: '到第 058 句' }, [33, 642.06, 47.6, 44], SLANG),
    state(13, 'video.resume', { demo: '继续播放' }, [325, 704, 44, 44], {
      context: '暂停在第 058 句',
    }),
    ...tabBar(14, 'subs'),
    go(18, 'video.open', 'H55', { demo: '回到视频，第 058 句' }, [12, 700, 316, 54]),
  ],
  other: [{ n: 0, what: '（有一个说法标了熟了以后）', kind: 'go', target: 'H09e' }],
  ellipsis: [
    '（一不小心）……了',
    '「の」说快了变成「ん」：なんだ＝なのだ',
    '非常；超。原来是关西话，现在年轻人到处都说',
    'きのう スーパーで めっちゃ かいすぎちゃって、れいぞうこ パンパンなんだよね。',
  ],
}))
