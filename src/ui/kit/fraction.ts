/** Between 0 and 1. What can't be told, such as 0 of 0, is 0. */
export const toFraction = (value: number): number => Math.min(1, Math.max(0, value || 0))
