import type { SqlValue } from './types'

/**
 * Refuses what SQLite would keep as something else: undefined, a boolean, NaN, a whole number
 * beyond the exact ones. Types alone don't stop them where values come from outside.
 */
export function checkParams(params: readonly SqlValue[]) {
  for (const value of params) {
    if (value === null || typeof value === 'string' || value instanceof Uint8Array) continue
    if (Number.isSafeInteger(value) || (Number.isFinite(value) && !Number.isInteger(value)))
      continue
    throw new TypeError(`Not a value for SQLite: ${String(value)} (${typeof value})`)
  }
}
