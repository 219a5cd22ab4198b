import { useGate } from '@/core/gate/gate'
import { OVERLAY_ON } from '@/registry'
import { DEFAULT_ROUTE, ID_ROUTES, ROUTE_OF, type ScreenCode, TAB_ROOT_ROUTES } from './codes'
import type { GivenParams } from './href'
import { go, replaceTo, requestSwitch, returnTo, toRoot } from './navigate-ops'

type Operation =
  | 'returnTo'
  | 'dismissTo'
  | 'replace'
  | 'toRoot'
  | 'tabSaved'
  | 'openGate'
  | 'closeGate'
  | 'gateThenPush'

const controls = (operation: Operation, ids: string) =>
  Object.fromEntries(ids.split(' ').map(id => [id, operation]))

/** Controls that don't simply open their target. */
export const OPS: Readonly<Record<string, Operation>> = {
  ...controls('returnTo', 'H48.0 H53.0 H58.0 H28.1 H28b.1 H28c.1 H30.1 H40.3 H50.5 H51.0 H51b.0'),
  ...controls('returnTo', 'H46b.0 H46b.1 H46c.0 H46c.1'),
  ...controls('dismissTo', 'H13.0'),
  ...controls('replace', 'H28.0 H28b.0 H28c.0 H30.0 H30.3 H30.5 H14.11'),
  ...controls('toRoot', 'H03b.24 H52b.15 H54b.12'),
  ...controls('tabSaved', 'H03.12 H48.5'),
  ...controls('openGate', 'H02.2 H02.5 H02.6 H02.7 H02.9 H57.0'),
  ...controls('closeGate', 'H56.12 H56.18 H56.19 H56b.12 H56b.18 H56b.19'),
  ...controls('gateThenPush', 'H56.15 H56b.15'),
}

/** Goes where a control leads; `from` is the code that has the control. */
export function navigate(
  control: string,
  from: ScreenCode,
  target: ScreenCode,
  params?: GivenParams,
): void {
  switch (OPS[control]) {
    case 'returnTo':
      leaveOverlay(from)
      returnTo(target, params)
      requestSwitch(target)
      break
    case 'replace':
      closeGate()
      replaceTo(target, params)
      break
    case 'dismissTo':
    case 'tabSaved':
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

// Compares with the code's own item, not with the one on screen: a target without an id means the
// page that the user is on.
function isSamePage(from: ScreenCode, target: ScreenCode, params?: GivenParams): boolean {
  const route = ROUTE_OF[from]
  if (route !== ROUTE_OF[target]) return false
  const id = params?.id ?? DEFAULT_ROUTE[target].params.id
  return !ID_ROUTES.has(route) || id === DEFAULT_ROUTE[from].params.id
}
