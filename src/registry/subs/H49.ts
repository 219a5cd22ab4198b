import { go, miniOpen, miniToggle, tabBar } from '../rows'
import { CHANNEL, SHOWS, SITE, VIDEO_FOLDER } from '../samples'
import type { ControlEntry, ScreenTable } from '../types'

const SOURCES = [
  ['H03', SHOWS.yurutto],
  ['H54', CHANNEL],
  ['H52', SITE],
  ['H03', '朝の5分ニュース'],
  ['H03', SHOWS.tonari],
  ['H03', SHOWS.kansaiken],
  ['H70', VIDEO_FOLDER],
] as const

/** The subscriptions from that place on, with all that lies below. */
export function subscriptions(first: number, top: number): ScreenTable {
  const mini = first + SOURCES.length
  const [tab, open] = [mini + 1, mini + 5]
  return {
    controls: [
      ...SOURCES.map(
        ([target, text], row): ControlEntry =>
          go(first + row, target, { text }, [17, top + row * 91, 356, 90], {
            context: '订阅的源',
          }),
      ),
      miniToggle(mini),
      ...tabBar(tab, 'subs', { atRoot: true }),
      miniOpen(open),
    ],
    bar: { 'tab.today': tab, 'tab.subs': tab + 1, 'tab.saved': tab + 2, 'tab.search': tab + 3 },
    mini: { 'mini.toggle': mini, 'mini.open': open },
  }
}

/** What the user has subscribed to. */
export function H49(): ScreenTable {
  const list = subscriptions(1, 168.33)
  const add = go(0, 'H50', '添加订阅', [338, 54, 44, 44])
  return { ...list, controls: [add, ...list.controls] }
}
