/** One day, ignoring daylight saving time. */
export const DAY_MS = 86_400_000

/**
 * Whether something happened less than `ms` ago. A time far in the future comes from a clock that
 * has since been set back, and doesn't count.
 */
export const isWithin = (ms: number, at: number, now: number): boolean => Math.abs(now - at) < ms
