import { state, undrawn } from './rows'

type Places = {
  /** The upper edge of the help on how the line is said. */
  style: number
  /** Of the point that is unfolded. */
  point: number
  /** Of the switch below it. */
  known: number
}

/** How a line is said, and its speech points. The screens have the texts of the helps. */
export function explanation(first: number, { style, point, known }: Places) {
  const inPoint = { context: '口语点' }
  return [
    state(first, 'style.help', '说话风格怎么判断', [337, style, 44, 44]),
    state(first + 1, 'point.collapse', '收起', [329, point, 44, 44], inPoint),
    state(first + 2, 'known.help', '熟了是什么意思', [91, known, 44, 44], inPoint),
    state(first + 3, 'known', '熟了', [33, known, 51, 44], {
      ...inPoint,
      aria: { checked: false, role: 'switch' },
    }),
    reportPoint(first + 4, known),
  ]
}

/** Points in the user's own items are reported by their screens. */
export const reportPoint = (index: number, y: number) =>
  undrawn(index, 'report', { text: '这里不对' }, [289, y, 68, 44], {
    context: '口语点',
    action: '这句没法报告',
  })
