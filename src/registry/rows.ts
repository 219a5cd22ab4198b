import type { ScreenCode } from '@/nav/codes'
import type { ControlEntry, SystemCall } from './types'

// Short forms for the rows of the tables: the control's index, its label, its place on the design
// frame, then by name what only some controls have.

/** A plain text is only spoken; `{ text }` is what the control itself shows. */
type Label = string | { text: string }
type Place = readonly [x: number, y: number, w: number, h: number]
type Extras = Partial<
  Pick<ControlEntry, 'context' | 'aria' | 'tip' | 'input' | 'placeholder' | 'action'>
>
type WithAction = Extras & { action: string }

const design = (index: number, label: Label, [x, y, w, h]: Place) => ({
  index,
  ...(typeof label === 'string'
    ? { labelFrom: 'aria' as const, label }
    : { labelFrom: 'text' as const, label: label.text }),
  rect: { x, y, w, h },
})

const plain =
  (kind: 'back' | 'state' | 'disabled' | 'covered') =>
  (index: number, label: Label, place: Place, extras?: Extras): ControlEntry => ({
    kind,
    target: null,
    ...design(index, label, place),
    ...extras,
  })

export const back = plain('back')
export const state = plain('state')
export const disabled = plain('disabled')
export const covered = plain('covered')

export const go = (
  index: number,
  target: ScreenCode,
  label: Label,
  place: Place,
  extras?: Extras,
): ControlEntry => ({ kind: 'go', target, ...design(index, label, place), ...extras })

export const undrawn = (
  index: number,
  label: Label,
  place: Place,
  extras: WithAction,
): ControlEntry => ({ kind: 'undrawn', target: null, ...design(index, label, place), ...extras })

export const system = (
  index: number,
  call: SystemCall,
  label: Label,
  place: Place,
  extras: WithAction,
): ControlEntry => ({
  kind: 'system',
  target: null,
  call,
  ...design(index, label, place),
  ...extras,
})

/** The controls of the screen that a sheet lies over: as they were, but out of reach. */
export const allCovered = (controls: readonly ControlEntry[], moveBy = 0): ControlEntry[] =>
  controls.map(({ index, labelFrom, label, rect, context, aria, tip }) => ({
    kind: 'covered',
    target: null,
    index: index + moveBy,
    labelFrom,
    label,
    rect,
    context,
    aria,
    tip,
  }))

/** The bottom bar: three tabs, the current one a little narrower, and search. */
export function tabBar(first: number, current: 'today' | 'subs' | 'saved'): ControlEntry[] {
  const tab = (index: number, target: ScreenCode, text: string, x: number, isCurrent: boolean) =>
    isCurrent
      ? go(index, target, { text }, [x + 4, 765, 89.33, 48], {
          context: '主导航',
          aria: { current: true },
        })
      : go(index, target, { text }, [x, 765, 97.33, 48], { context: '主导航' })
  return [
    tab(first, 'H01', '今天', 17, current === 'today'),
    tab(first + 1, 'H49', '订阅', 114.33, current === 'subs'),
    tab(first + 2, 'H42', '收藏', 211.67, current === 'saved'),
    go(first + 3, 'H04', '搜索', [322, 762, 56, 56]),
  ]
}
