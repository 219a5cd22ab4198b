/** Returns the value, or the nearer limit if it is outside of them. */
export const clamp = (value: number, min: number, max: number): number =>
  Math.min(Math.max(value, min), max)
