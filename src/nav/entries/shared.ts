import type { ControlKeys, ScreenEntry } from '../screen-registry'
import { APPEARANCE_KEYS } from './appearance-keys'

/** Names controls that follow one another in a code's table. */
export function keysFrom(first: number, names: string): ControlKeys {
  return Object.fromEntries(names.split(' ').map((name, index) => [name, first + index]))
}

/** The same control of several rows: "row.0", "row.1" … */
export const numbered = (name: string, count: number): string =>
  Array.from({ length: count }, (_, index) => `${name}.${index}`).join(' ')

/** A code whose screen is there. */
export const built = (...keys: ControlKeys[]): ScreenEntry => ({
  implemented: true,
  keys: Object.assign({}, ...keys),
})

/** A code for which a placeholder stands in until its screen is there. */
export const planned = (...keys: ControlKeys[]): ScreenEntry => ({
  ...built(...keys),
  implemented: false,
})

/** The appearance card lies over two screens, in both after their first four controls. */
export const appearanceKeys = keysFrom(4, Object.values(APPEARANCE_KEYS).flat().join(' '))
