// What a frozen design scene shows, measured so that it can be compared with the design outside
// the app. Only builds with diagnostics switch it on; else nothing is measured.

import { frozenNow } from '@/core/state/frozen'

/** In window coordinates, design pixels. */
export type Frame = { x: number; y: number; w: number; h: number }

export type AuditLayer = 'content' | 'overlay' | 'chrome'

/** What an item inherits from the views around it. */
export type AuditScopeValue = {
  layer?: AuditLayer
  /** The code of the screen around it. */
  page?: string
  /** The item of the nearest panel or horizontal scroller around it. */
  clipId?: string
  /** The item of the control that it is a part of. */
  tapId?: string
  inHScroll?: boolean
}

export type AuditItem = AuditScopeValue & { id: string; layer: AuditLayer; frame: Frame } & (
    | { kind: 'text'; text: string; wrap: string; truncated: boolean }
    | { kind: 'tap'; testID?: string; hit: Frame }
    | { kind: 'scroll' | 'clip' }
    | {
        kind: 'screen'
        testID: string
        scrollable: boolean
        contentHeight: number
        bottomInset: number
      }
    | { kind: 'chrome'; testID: string }
  )

let isSwitchedOn = false
const items = new Map<string, AuditItem>()

export function setAuditFlagForTest(on: boolean): void {
  isSwitchedOn = on
}

export const auditSwitchedOn = () => isSwitchedOn

export function auditRegister(item: AuditItem): void {
  if (isSwitchedOn && frozenNow()) items.set(item.id, item)
}

export const auditUnregister = (id: string): void => void items.delete(id)

export const auditItems = (): AuditItem[] => [...items.values()]

export const auditClear = (): void => items.clear()

/** The design's text boxes end where the last letter does, a pixel before the phone's. */
export const textFrame = (frame: Frame, lineCount: number, scale: number): Frame =>
  lineCount === 1 ? { ...frame, w: frame.w - 1 / scale } : frame

type Slop = number | { top?: number; left?: number; bottom?: number; right?: number }

/** Where a control can be hit. */
export function hitFrame({ x, y, w, h }: Frame, slop: Slop = 0): Frame {
  const all = typeof slop === 'number' ? slop : 0
  const sides = {
    top: all,
    left: all,
    bottom: all,
    right: all,
    ...(typeof slop === 'object' && slop),
  }
  const { top, left, bottom, right } = sides
  return { x: x - left, y: y - top, w: w + left + right, h: h + top + bottom }
}
