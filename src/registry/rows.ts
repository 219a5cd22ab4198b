import type { ScreenCode } from '@/nav/codes'
import type { ControlEntry, ScreenTable, SystemCall } from './types'

// Short forms for the rows of the tables: the control's index, its label, its place on the design
// frame, then by name what only some controls have.

/**
 * A plain text is read out as it is. `{ text }` is what the control says for itself, `{ demo }` is
 * read out only where the demo is shown.
 */
export type Label = string | { text: string } | { demo: string }
type Place = readonly [x: number, y: number, w: number, h: number]
type Extras = Partial<
  Pick<ControlEntry, 'context' | 'aria' | 'tip' | 'input' | 'placeholder' | 'action'>
>
type WithAction = Extras & { action: string }

const design = (index: number, label: Label, [x, y, w, h]: Place) => ({
  index,
  ...named(label),
  rect: { x, y, w, h },
})

function named(label: Label): Pick<ControlEntry, 'labelFrom' | 'label'> {
  if (typeof label === 'string') return { labelFrom: 'aria', label }
  return 'text' in label
    ? { labelFrom: 'text', label: label.text }
    : { labelFrom: 'demo', label: label.demo }
}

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

export const WHOLE_SCREEN: Place = [0, 0, 390, 844]

/** A page under a sheet. Its controls that stand behind the sheet's in the table move up. */
export function covering(page: ScreenTable, sheet: readonly ControlEntry[]): ScreenTable {
  const at = sheet[0]!.index
  const { controls, bar, mini, ellipsis } = page
  const openMini = mini?.['mini.open']
  return {
    controls: [
      ...allCovered(controls.slice(0, at)),
      ...sheet,
      ...allCovered(controls.slice(at), sheet.length),
    ],
    ...(bar && { bar }),
    ...(openMini !== undefined && { mini: { ...mini, 'mini.open': openMini + sheet.length } }),
    ...(ellipsis && { ellipsis }),
  }
}

type Question = {
  title: string
  /** What a tap beside the sheet does. */
  scrim: Label
  /** The page that asks. */
  from: ScreenCode
  confirm: string
  target: ScreenCode
}

/** The sheet at the bottom that asks before something is gone. */
export function question(first: number, asked: Question): ControlEntry[] {
  const extras = { context: asked.title }
  return [
    go(first, asked.from, asked.scrim, WHOLE_SCREEN),
    go(first + 1, asked.from, { text: '取消' }, [20, 762, 170, 48], extras),
    go(first + 2, asked.target, { text: asked.confirm }, [202, 762, 168, 48], extras),
  ]
}

/**
 * The bottom bar: three tabs, the current one a little narrower, and search. On the first page of a
 * tab (`atRoot`), that tab has nowhere to lead.
 */
export function tabBar(
  first: number,
  current: 'today' | 'subs' | 'saved',
  { atRoot = false } = {},
): ControlEntry[] {
  const tab = (index: number, target: ScreenCode, text: string, x: number, isCurrent: boolean) => {
    const extras = { context: '主导航', ...(isCurrent && { aria: { current: true as const } }) }
    const place = [isCurrent ? x + 4 : x, 765, isCurrent ? 89.33 : 97.33, 48] as const
    return isCurrent && atRoot
      ? state(index, { text }, place, extras)
      : go(index, target, { text }, place, extras)
  }
  return [
    tab(first, 'H01', '今天', 17, current === 'today'),
    tab(first + 1, 'H49', '订阅', 114.33, current === 'subs'),
    tab(first + 2, 'H42', '收藏', 211.67, current === 'saved'),
    go(first + 3, 'H04', '搜索', [322, 762, 56, 56]),
  ]
}

// The mini player above the bar.
export const miniToggle = (index: number) =>
  state(index, { demo: '暂停' }, [325, 704, 44, 44], { context: '正在播放' })
export const miniOpen = (index: number) => go(index, 'H21', '打开随身听', [12, 700, 316, 54])
