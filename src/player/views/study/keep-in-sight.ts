// Where to scroll a line for the word being typed to be seen. All are pixels of the content.

/** Brings its middle to the middle of what is visible, with half of that as room at both ends. */
export const centerFor = (top: number, bottom: number): number => Math.max(0, (top + bottom) / 2)

/** Null where it is in sight. */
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
