import type { SqlValue } from './types'

/**
 * Throws for values that SQLite would store as something else: undefined, booleans, NaN and
 * integers beyond 2^53. Types alone don't exclude these in data from outside.
 */
export function checkParams(params: readonly SqlValue[]) {
  for (const value of params) {
    if (value === null || typeof value === 'string' || value instanceof Uint8Array) continue
    if (Number.isSafeInteger(value) || (Number.isFinite(value) && !Number.isInteger(value)))
      continue
    throw new TypeError(`Not a value for SQLite: ${String(value)} (${typeof value})`)
  }
}
