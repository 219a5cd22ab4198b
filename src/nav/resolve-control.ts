import { relabel } from '@/core/labels'
import { useUndrawn } from '@/core/state/notice'
import { type Control, type ControlName, controlOf, OTHER, OVERLAY_ON } from '@/registry'
import type { OtherEntry } from '@/registry/types'
import type { ScreenCode } from './codes'
import { navigate } from './follow-control'
import type { GivenParams } from './href'
import { back } from './navigate-ops'
import type { ScreenPage } from './screen-store'
import { runSystem, type SystemPayload } from './system-actions'

/** Names a designed control. */
export type ControlAddress = {
  /** What the screen calls it. */
  k?: ControlName
  /** The number of a row without a control of its own. */
  ot?: number
  /** The code that has it, if that is not the one of the page around. */
  code?: ScreenCode
}

export type ControlActions = {
  /** Goes into the address that the control opens. */
  params?: GivenParams
  /** What the control copies, opens or shares. */
  payload?: SystemPayload
  /** The screen does itself what the design leaves to the phone or to later. */
  drawn?: boolean
  disabled?: boolean
  onPress?: () => void
  onLongPress?: () => void
}

export type ResolvedControl = {
  testID?: string
  /** What only accessibility tells; without it the control's own text does. */
  label?: string
  disabled: boolean
  /** Touches go through to what lies beneath. */
  inert: boolean
  onPress?: () => void
  onLongPress?: () => void
  control?: Control
  other?: OtherEntry
}

/** Where a control is drawn, and what the app shows. */
export type ControlPlace = {
  /** The page or sheet around it; none for what lies outside of all. */
  scope: { code: ScreenCode; focused: boolean } | undefined
  /** What the page on show declared. */
  page: ScreenPage | null
  overlay: ScreenCode | null
  /** Whether the app shows the demo world. */
  isScene: boolean
}

/** What a designed control does there, and how it is found and read out. */
export function resolveControl(
  props: ControlAddress & ControlActions,
  { scope, page, overlay, isScene }: ControlPlace,
): ResolvedControl {
  const pageCode = props.code ?? scope?.code
  const code = overlay && isTakenOver(props, pageCode, overlay) ? overlay : pageCode
  const isOnTop = overlay ? code === overlay : !props.code || isShown(props.code, page)
  const isReachable = code !== undefined && isOnTop
  const isFocused = scope?.focused ?? true

  const row = code && rowOf(code, props)
  if (!row) {
    const isLive = isReachable && !props.disabled
    return {
      disabled: props.disabled ?? false,
      inert: !isReachable,
      onPress: isLive ? props.onPress : undefined,
      onLongPress: isLive ? props.onLongPress : undefined,
    }
  }

  const { id, control, other } = row
  const { kind } = control ?? other
  const disabled = kind === 'disabled' || (props.disabled ?? false)
  const inert = !isReachable || !isFocused || kind === 'covered' || kind === 'none'
  const isLive = !disabled && !inert
  const isLongPress = other?.what.includes('长按') ?? false
  const act = isLive ? deedOf(id, code, control ?? other, props) : undefined
  return {
    testID: isReachable && isFocused ? id : undefined,
    label: control && spokenLabel(control, isScene),
    disabled,
    inert,
    onPress: isLongPress ? undefined : act,
    onLongPress: isLongPress ? act : isLive ? props.onLongPress : undefined,
    control,
    other,
  }
}

function spokenLabel({ labelFrom, label }: Control, isScene: boolean): string | undefined {
  if (labelFrom === 'text') return undefined
  if (isScene) return label
  return labelFrom === 'aria' ? relabel(label) : undefined
}

const isShown = (code: ScreenCode, page: ScreenPage | null): boolean =>
  page?.code === code || (page?.also.includes(code) ?? false)

/** The controls of the page under a sheet count as the sheet's, as far as it knows them. */
function isTakenOver(
  { code, k }: ControlAddress,
  pageCode: ScreenCode | undefined,
  overlay: ScreenCode,
): boolean {
  if (code || k === undefined || pageCode === overlay) return false
  return OVERLAY_ON[overlay]?.on === pageCode && controlOf(overlay, k) !== undefined
}

type Row =
  | { id: string; control: Control; other?: undefined }
  | { id: string; control?: undefined; other: OtherEntry }

function rowOf(code: ScreenCode, { k, ot }: ControlAddress): Row | undefined {
  if (ot !== undefined) {
    const other = OTHER[code].find(row => row.n === ot)
    return other && { id: `${code}.ot${ot}`, other }
  }
  const control = k && controlOf(code, k)
  return control && { id: `${code}.${control.index}`, control }
}

function deedOf(
  id: string,
  code: ScreenCode,
  row: Control | OtherEntry,
  { params, payload, drawn, onPress }: ControlActions,
): (() => void) | undefined {
  switch (row.kind) {
    case 'go':
      return onPress ?? (() => navigate(code, row, params))
    case 'back':
      return onPress ?? back
    case 'undrawn':
      return (drawn && onPress) || (() => useUndrawn.getState().open(row.action))
    case 'system':
      return (drawn && onPress) || (() => runForUser(id, row.action, payload))
    default:
      return onPress
  }
}

/** A tap always has an answer: what failed ends in the sheet for missing features. */
function runForUser(id: string, action: string, payload?: SystemPayload): void {
  runSystem(id, payload).catch(error => {
    console.warn('[Tavolin] 系统操作没做成：', error)
    useUndrawn.getState().open(action)
  })
}
