import { lineMenu } from '../line-menu'
import { covering, go, WHOLE_SCREEN } from '../rows'
import type { ScreenTable } from '../types'
import { H42 } from './H42'

/** The menu of a saved line. */
export const H42b = (): ScreenTable => {
  const page = covering(H42(), lineMenu(23, { x: 17, y: 305, explain: 'H24', unsave: 'H42c' }))
  return { ...page, controls: [...page.controls, go(32, 'H42', '收起菜单', WHOLE_SCREEN)] }
}
