import type { Place } from './page-scroll'

/** Where a row comes to stand, from the top of the screen, if there is room for it. */
export const READING_TOP = 140

/** Between the row and what lies over the page. */
const MARGIN = 8

/** What nothing covers of the page, from the top of the screen. */
type Room = { top: number; bottom: number }

export const isInSight = ({ top, height }: Place, offset: number, room: Room): boolean =>
  top >= offset + room.top && top + height <= offset + room.bottom

/** How far to scroll for a row. Of one that is too long, the beginning is seen. */
export function offsetOfRow({ top, height }: Place, room: Room): number {
  const lowest = room.bottom - MARGIN - height
  return Math.max(0, top - Math.max(room.top + MARGIN, Math.min(READING_TOP, lowest)))
}
