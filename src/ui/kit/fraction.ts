/** Clamps a value to 0–1. NaN, such as from 0 / 0, becomes 0. */
export const toFraction = (value: number): number => Math.min(1, Math.max(0, value || 0))
