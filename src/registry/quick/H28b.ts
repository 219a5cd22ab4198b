import { table } from '../rows'
import { quickCard } from './card'

/** The quick review of an article. */
export const H28b = table(() => ({
  controls: quickCard({
    item: 'H53',
    resume: '回到第 02 句接着读',
    points: 'H09b',
    explanation: 'H53b',
    point: '第 1 个说法：ん',
  }),
}))
