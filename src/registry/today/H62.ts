import { go, miniOpen, miniToggle, tabBar, table } from '../rows'
import { todayTop, unfinished } from './controls'

/** The today page as a list, after everything was marked as read. */
export const H62 = table(() => ({
  controls: [
    ...todayTop('list'),
    ...unfinished(3),
    miniToggle(7),
    ...tabBar(8, 'today', { atRoot: true }),
    go(12, 'undo', 'H01', { text: '撤销' }, [294, 644, 72, 44], { context: '已标 23 条为已读' }),
    miniOpen(13),
  ],
}))
