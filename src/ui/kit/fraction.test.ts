import { expect, it } from 'vitest'
import { toFraction } from './fraction'

it.each([
  [0.42, 0.42],
  [-0.2, 0],
  [1.7, 1],
  [0 / 0, 0],
  [3 / 0, 1],
])('clamps %s to %s', (value, fraction) => {
  expect(toFraction(value)).toBe(fraction)
})
