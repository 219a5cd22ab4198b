import { go, miniOpen, miniToggle, tabBar } from '../rows'
import { CHANNEL, SHOWS, SITE, VIDEO_FOLDER } from '../samples'
import type { ScreenTable } from '../types'

const SOURCES = [
  ['H03', SHOWS.yurutto],
  ['H54', CHANNEL],
  ['H52', SITE],
  ['H03', '朝の5分ニュース'],
  ['H03', SHOWS.tonari],
  ['H03', SHOWS.kansaiken],
  ['H70', VIDEO_FOLDER],
] as const

/** What the user has subscribed to. */
export const H49 = (): ScreenTable => ({
  controls: [
    go(0, 'H50', '添加订阅', [338, 54, 44, 44]),
    ...SOURCES.map(([target, text], row) =>
      go(1 + row, target, { text }, [17, 166 + row * 77, 356, 77], { context: '订阅的源' }),
    ),
    miniToggle(8),
    ...tabBar(9, 'subs', { atRoot: true }),
    miniOpen(13),
  ],
  bar: { 'tab.today': 9, 'tab.subs': 10, 'tab.saved': 11, 'tab.search': 12 },
  mini: { 'mini.toggle': 8, 'mini.open': 13 },
})
