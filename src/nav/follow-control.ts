import { useGate } from '@/core/gate/gate'
import { type ControlName, controlOf, OVERLAY_ON } from '@/registry'
import type { Way } from '@/registry/types'
import { ID_ROUTES, ROUTE_OF, type ScreenCode, TAB_ROOT_ROUTES } from './codes'
import { type GivenParams, itemOf } from './href'
import { go, replaceTo, requestSwitch, returnTo, toRoot } from './navigate-ops'

/** Goes where the control of that name leads; `from` is the code that has it. */
export function follow(from: ScreenCode, name: ControlName, params?: GivenParams): void {
  const row = controlOf(from, name)
  if (row?.kind !== 'go') throw new Error(`${from} 的 ${name} 不通向别处`)
  navigate(from, row, params)
}

/** The same for any row. */
export function navigate(
  from: ScreenCode,
  { target, way }: { target: ScreenCode; way?: Way },
  params?: GivenParams,
): void {
  switch (way) {
    case 'returnTo':
      leaveOverlay(from)
      returnTo(target, params)
      requestSwitch(target)
      break
    case 'replace':
      closeGate()
      replaceTo(target, params)
      break
    case 'toRoot':
      closeGate()
      toRoot(target)
      break
    case 'openGate':
      useGate
        .getState()
        .show(target === 'H56' ? { kind: 'subscribe', sourceKey: params?.source ?? '' } : null)
      break
    case 'closeGate':
      if (!closeGate()) requestSwitch(target, from)
      break
    case 'gateThenPush':
      // What the user was about to do goes on after the sign-in.
      if (useGate.getState().open) useGate.getState().close({ keepPending: true })
      go(target, params)
      break
    default:
      if (isSamePage(from, target, params)) {
        if (!OVERLAY_ON[from] || !closeGate()) requestSwitch(target, from)
        break
      }
      leaveOverlay(from)
      if (TAB_ROOT_ROUTES.has(ROUTE_OF[target])) toRoot(target)
      else go(target, params)
  }
}

/** False when the sign-in sheet was not open. */
function closeGate(): boolean {
  const { open, close } = useGate.getState()
  if (open) close()
  return open
}

/** A page that is left with a modal sheet open would show it again when the user comes back. */
function leaveOverlay(from: ScreenCode): void {
  const overlay = OVERLAY_ON[from]
  if (overlay?.modal && !closeGate()) requestSwitch(overlay.on, from)
}

// A target without an item means the page that the user is on. Only designed screens name others.
function isSamePage(from: ScreenCode, target: ScreenCode, params?: GivenParams): boolean {
  const route = ROUTE_OF[from]
  if (route !== ROUTE_OF[target]) return false
  return !ID_ROUTES.has(route) || itemOf(target, params) === itemOf(from)
}
