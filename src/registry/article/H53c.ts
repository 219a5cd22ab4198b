import { lineMenu } from '../line-menu'
import { covering, go, WHOLE_SCREEN } from '../rows'
import type { ScreenTable } from '../types'
import { H53 } from './H53'

/** The menu of a line of the article. */
export const H53c = (): ScreenTable =>
  covering(H53(), [
    ...lineMenu(13, { x: 17, y: 521, explain: 'H53b' }),
    go(18, 'H53', '收起菜单', WHOLE_SCREEN),
  ])
