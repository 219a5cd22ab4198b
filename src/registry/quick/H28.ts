import { table } from '../rows'
import { quickCard } from './card'

/** The quick review of an episode's speech points. */
export const H28 = table(() => ({
  controls: quickCard({
    item: 'H21',
    resume: '回到 086 接着听',
    points: 'H09',
    explanation: 'H22',
    progress: '第 7 个，共 18 个，点开看这次刷的',
    point: '第 7 个说法：ねん',
    lines: ['063', '075', '081', '086'],
    line: '081',
  }),
}))
