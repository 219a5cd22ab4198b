import { table } from '../rows'
import { quickCard } from './card'

/** The quick review of a video. */
export const H28c = table(() => ({
  controls: quickCard({
    item: 'H55',
    resume: '回到第 058 句接着看',
    points: 'H09c',
    explanation: 'H55',
    point: '第 2 个说法：ちゃって',
  }),
}))
