import { type GateState, useGate } from '@/core/gate/gate'
import { createStore } from '@/core/state/create-store'
import { ROUTE_OF, type RouteName, type ScreenCode } from './codes'

/** The code that a page shows, with further codes drawn on it. */
export type ScreenPage = { code: ScreenCode; also: readonly ScreenCode[] }

/** With `from`, only the screen that shows that code is meant. */
export type SwitchRequest = { code: ScreenCode; from: ScreenCode | null }

export type ScreenState = {
  /** What the focused page last declared. */
  page: ScreenPage | null
  /** What lies over the page: only ever the sign-in sheet. */
  overlay: ScreenCode | null
  /** What the last navigation asked for, for a screen that is being opened. */
  hint: ScreenCode | null
  /** Asks an open screen to show another code. */
  switchTo: SwitchRequest | null
  setPage(page: ScreenPage | null): void
  setOverlay(overlay: ScreenCode | null): void
  setHint(hint: ScreenCode | null): void
}

export const useScreen = createStore<ScreenState>('screen', set => ({
  page: null,
  overlay: null,
  hint: null,
  switchTo: null,
  setPage: page => set({ page }),
  setOverlay: overlay => set({ overlay }),
  setHint: hint => set({ hint }),
}))

/** The code that a route's screen is being opened for. */
export function peekHint(route: RouteName): ScreenCode | null {
  const { hint } = useScreen.getState()
  return hint && ROUTE_OF[hint] === route ? hint : null
}

export function clearHint(route: RouteName): void {
  if (peekHint(route)) useScreen.getState().setHint(null)
}

export function currentCode(): ScreenPage | null {
  const { overlay, page } = useScreen.getState()
  return overlay ? { code: overlay, also: [] } : page
}

const sheetCode = ({ open, pending }: GateState): ScreenCode | null => {
  if (!open) return null
  return pending?.kind === 'subscribe' ? 'H56' : 'H56b'
}

// The sign-in sheet has a code of its own, by which its controls are known.
useGate.subscribe(gate => useScreen.getState().setOverlay(sheetCode(gate)))
