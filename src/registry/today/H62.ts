import { go, miniOpen, miniToggle, tabBar } from '../rows'
import type { ScreenTable } from '../types'
import { todayTop, unfinished } from './controls'

/** The same list after everything was marked as read. */
export const H62 = (): ScreenTable => ({
  controls: [
    ...todayTop('list'),
    ...unfinished(3),
    miniToggle(7),
    ...tabBar(8, 'today', { atRoot: true }),
    go(12, 'H01', { text: '撤销' }, [294, 644, 72, 44], { context: '已标 23 条为已读' }),
    miniOpen(13),
  ],
  bar: { 'tab.today': 8, 'tab.subs': 9, 'tab.saved': 10, 'tab.search': 11 },
  mini: { 'mini.toggle': 7, 'mini.open': 13 },
})
