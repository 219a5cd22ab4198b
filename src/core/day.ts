/** A day, as far as the clocks don't change. */
export const DAY_MS = 86_400_000

/**
 * Whether something was done less than `ms` ago. What was done long after now was noted by a clock
 * that has been set back since, and counts for nothing.
 */
export const isWithin = (ms: number, at: number, now: number): boolean => Math.abs(now - at) < ms
