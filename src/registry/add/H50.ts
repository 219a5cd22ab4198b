import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

const CHART = [
  '1関西弁で話そう关西腔 · 每周两期',
  '2大阪のおばちゃんラジオ闲聊 · 每周一期',
  '3関西人の東京生活关西腔 · 不定期',
]

/** Adding a subscription. */
export const H50 = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'search', 'H04', '搜播客，或贴链接', [16, 106, 358, 44]),
    state(2, 'clip.subscribe', { demo: `订阅 ${FOUND.podcast.title}` }, [281, 185.17, 80, 44], {
      context: '剪贴板里的链接',
    }),
    go(3, 'move', 'H51', { text: '从苹果播客搬' }, [17, 301.33, 356, 56], {
      context: '从别处搬过来',
    }),
    go(4, 'import', 'H51b', { text: '从小宇宙、Pocket Casts 等导入' }, [17, 357.33, 356, 56], {
      context: '从别处搬过来',
    }),
    go(5, 'folder', 'H49', { text: '打开本地视频文件夹' }, [17, 413.33, 356, 56], {
      context: '从别处搬过来',
      navigation: 'returnTo',
    }),
    go(6, 'filter', 'H50h', { demo: '按类别筛选：全部' }, [337, 482.33, 41, 44]),
    ...CHART.map((text, index) =>
      go(7 + index, `chart.${index}`, 'H03', { text }, [16 + index * 116, 530.33, 104, 172.43]),
    ),
  ],
  other: [
    { n: 0, what: '（贴的链接是播客）', kind: 'go', target: 'H50a' },
    { n: 1, what: '（贴的链接是 YouTube 频道）', kind: 'go', target: 'H50b' },
    { n: 2, what: '（贴的链接是能读全文的网站）', kind: 'go', target: 'H50c' },
    { n: 3, what: '（贴的网页没有订阅源）', kind: 'go', target: 'H50d' },
    { n: 4, what: '（贴的节目不是在学的语言）', kind: 'go', target: 'H50e' },
    { n: 5, what: '（贴的节目已经订阅了）', kind: 'go', target: 'H50f' },
    { n: 6, what: '（贴的链接打不开，或没有网络）', kind: 'go', target: 'H50g' },
  ],
  ellipsis: [FOUND.podcast.title],
}))
