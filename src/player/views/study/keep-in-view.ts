// Calculates where to scroll a line so that the word being typed is visible. All values are pixels
// of the content.

/**
 * Returns the offset that centres the word. The content needs padding of half the visible height at
 * both ends.
 */
export const centerFor = (top: number, bottom: number): number => Math.max(0, (top + bottom) / 2)

/** Returns the new offset, or null if the word is visible. */
export function scrollFor(
  top: number,
  bottom: number,
  visibleHeight: number,
  offset: number,
): number | null {
  if (visibleHeight <= 0) return null
  if (bottom > offset + visibleHeight) {
    return Math.max(0, Math.min(top - 8, bottom - visibleHeight + 16))
  }
  return top < offset ? Math.max(0, top - 8) : null
}
