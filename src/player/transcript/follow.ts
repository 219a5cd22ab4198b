import { TRANSCRIPT_DOCK } from './dock-height'
import type { RowPlace } from './row-places'

// Where a transcript scrolls to for a row to be seen.

export type Viewport = {
  height: number
  /** What lies over its lower end. */
  dock: number
}

/** Up from the row's top a third of what is free; null when all of the row can be seen already. */
export function offsetInSight(
  { top, height }: RowPlace,
  scrolled: number,
  viewport: Viewport,
): number | null {
  const free = viewport.height - viewport.dock
  const isInSight = top >= scrolled && top + height <= scrolled + free
  return isInSight ? null : Math.max(0, top - free / 3)
}

const MIN_MARGIN = 12

export function offsetCentred({ top, height }: RowPlace, viewport: Viewport): number {
  const margin = (viewport.height - viewport.dock - height) / 2
  return Math.max(0, top - Math.max(MIN_MARGIN, margin))
}

/** For what a search found: its row lies over the keys, wherever the list ends. */
export const offsetAtThird = ({ top }: RowPlace, height: number): number =>
  Math.max(0, top - (height - TRANSCRIPT_DOCK) / 3)
