import type { ScreenCode } from '@/nav/codes'
import { go, state, system, undrawn } from './rows'
import type { ControlEntry } from './types'

type Menu = {
  x: number
  y: number
  /** Shows the line with its explanation. */
  explain: ScreenCode
  /** Asks before a saved line is given up; without it, the menu saves the line. */
  unsave?: ScreenCode
}

/** What can be done with a line of the studied language, wherever it is pressed long. */
export function lineMenu(first: number, { x, y, explain, unsave }: Menu): ControlEntry[] {
  const place = (row: number, gap = 0) => [x, y + row * 44 + gap, 250, 44] as const
  return [
    go(first, explain, { text: '看讲解' }, place(0)),
    unsave
      ? go(first + 1, unsave, { text: '取消收藏' }, place(1))
      : state(first + 1, { text: '收藏' }, place(1)),
    go(first + 2, 'H44', { text: '做成分享卡' }, place(2)),
    system(first + 3, 'copy', { text: '复制日文' }, place(3), { action: '没复制成功，再试一次' }),
    // Lines of the user's own are reported by the page itself.
    undrawn(first + 4, { text: '这里不对' }, place(4, 8), { action: '这句没法报告' }),
  ]
}
