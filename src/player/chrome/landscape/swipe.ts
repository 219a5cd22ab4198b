const SWIPE = 48
const TAP = 12

/** Interprets a touch that moved this far horizontally and vertically. */
export function touchMeaning(across: number, down: number): 'next' | 'prev' | 'tap' | null {
  if (Math.abs(across) >= SWIPE && Math.abs(across) > Math.abs(down)) {
    return across < 0 ? 'next' : 'prev'
  }
  return Math.abs(across) < TAP && Math.abs(down) < TAP ? 'tap' : null
}
