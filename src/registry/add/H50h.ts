import { allCovered, covered, go, table, WHOLE_SCREEN } from '../rows'
import { FOUND } from '../samples'
import { H50 } from './H50'

/** The genre filter of the chart, over the add page. */
export const H50h = table(() => ({
  controls: [
    ...allCovered(H50().controls.slice(0, 6)),
    covered(6, 'filter', { demo: '按类别筛选：全部' }, [337, 482.33, 41, 44], {
      aria: { expanded: true },
    }),
    ...allCovered(H50().controls.slice(7)),
    go(10, 'filter.close', 'H50', '关闭', WHOLE_SCREEN),
    go(11, 'genre.all', 'H50', { text: '全部' }, [0, 602, 390, 52], {
      context: '按类别筛选 › 类别',
      aria: { role: 'option' },
    }),
    go(12, 'genre.0', 'H50', { text: '关西腔' }, [0, 654, 390, 52], {
      context: '按类别筛选 › 类别',
      aria: { role: 'option' },
    }),
    go(13, 'genre.1', 'H50', { text: '闲聊' }, [0, 706, 390, 52], {
      context: '按类别筛选 › 类别',
      aria: { role: 'option' },
    }),
    go(14, 'genre.2', 'H50', { text: '读书' }, [0, 758, 390, 52], {
      context: '按类别筛选 › 类别',
      aria: { role: 'option' },
    }),
  ],
  ellipsis: [FOUND.podcast.title],
}))
