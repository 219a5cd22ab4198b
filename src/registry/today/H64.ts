import type { ScreenCode } from '@/nav/codes'
import { go, miniOpen, miniToggle, state, tabBar } from '../rows'
import { FOUND } from '../samples'
import type { ControlEntry, ScreenTable } from '../types'
import { todayTop } from './controls'

type Card = {
  target: ScreenCode
  title: string
  /** A show that can be subscribed to from its card. */
  show?: string
  /** The upper edge and the height of its face. */
  y: number
  h: number
}

const SHOW = '眠れない夜の読書会'

/** The left column, then the right one. */
const CARDS: readonly Card[] = [
  { target: 'H48', title: '#58 冷蔵庫のプリン、食べたの誰？', y: 272, h: 132 },
  { target: 'H53', title: '立ち食いそば、最後の一杯', y: 492, h: 130 },
  {
    target: 'H48',
    title: '#212 終電を逃した夜の過ごし方',
    show: FOUND.podcast.title,
    y: 690,
    h: 173,
  },
  { target: 'H59', title: '業務スーパーで一週間分まとめ買い', y: 272, h: 97 },
  { target: 'H48', title: '#40 最後の一行で泣く三冊', show: SHOW, y: 457, h: 173 },
  { target: 'H53', title: 'ベランダで朝ごはん', y: 718, h: 148 },
]

/** The today page as a feed, with the menu of a recommended episode open. */
export function H64(): ScreenTable {
  const cards: ControlEntry[] = []
  for (const [slot, { target, title, show, y, h }] of CARDS.entries()) {
    const x = slot < 3 ? 16 : 201
    const next = () => 9 + cards.length
    cards.push(go(next(), target, { demo: `打开：${title}` }, [x, y, 173, h]))
    cards.push(state(next(), { demo: `更多：${title}` }, [x + 129, y, 44, 44]))
    if (show) cards.push(state(next(), { demo: `订阅 ${show}` }, [x + 99, y + h + 44, 74, 44]))
  }
  return {
    controls: [
      ...todayTop('feed'),
      ...['推荐', '更新'].map((text, scope) =>
        state(3 + scope, { text }, [16 + scope * 64, 154, 52, 44], {
          context: '内容范围',
          aria: { pressed: scope === 0 },
        }),
      ),
      ...['全部', '播客', '视频', '文章'].map((text, filter) =>
        state(5 + filter, { text }, [16 + filter * 64, 206, 56, 44], {
          context: '内容类型',
          aria: { pressed: filter === 0 },
        }),
      ),
      ...cards,
      miniToggle(23),
      ...tabBar(24, 'today', { atRoot: true }),
      state(28, { text: '不感兴趣' }, [0, 680, 390, 52], { context: '这条推荐的操作' }),
      state(29, { text: `不再推荐「${SHOW}」` }, [0, 732, 390, 52], { context: '这条推荐的操作' }),
      ...CARDS.map(({ target, title, y, h }, slot) =>
        go(30 + slot, target, { text: title }, [slot < 3 ? 16 : 201, y + h + 8, 173, 40]),
      ),
      miniOpen(36),
    ],
    other: [{ n: 0, what: '点菜单外面', kind: 'state', target: null }],
    bar: { 'tab.today': 24, 'tab.subs': 25, 'tab.saved': 26, 'tab.search': 27 },
    mini: { 'mini.toggle': 23, 'mini.open': 36 },
  }
}
