import { explanation } from '../explanation'
import { covering, go, table, WHOLE_SCREEN } from '../rows'
import { H53 } from './H53'

/** A line of the article with its explanation. */
export const H53b = table(() =>
  covering(H53(), [
    go(13, 'explain.scrim', 'H53', '回到文章', WHOLE_SCREEN),
    go(14, 'explain.close', 'H53', '收起讲解', [338, 175, 44, 44]),
    ...explanation(15, { style: 372, point: 474, known: 690 }),
  ]),
)
