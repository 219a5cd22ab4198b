const SWIPE = 48
const TAP = 12

/** What a touch was that moved this far across and down. */
export function touchMeaning(across: number, down: number): 'next' | 'prev' | 'tap' | null {
  if (Math.abs(across) >= SWIPE && Math.abs(across) > Math.abs(down)) {
    return across < 0 ? 'next' : 'prev'
  }
  return Math.abs(across) < TAP && Math.abs(down) < TAP ? 'tap' : null
}
