/** A day, as far as the clocks don't change. */
export const DAY_MS = 86_400_000
