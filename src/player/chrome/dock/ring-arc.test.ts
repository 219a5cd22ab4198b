import { expect, it } from 'vitest'
import { ringArc } from './ring-arc'

it.each([
  [0, 3, 'M36.61 4.11 A30 30 0 0 1 61.19 46.68'],
  [1, 3, 'M58.57 51.21 A30 30 0 0 1 9.43 51.21'],
  [0, 2, 'M36.09 4.07 A30 30 0 0 1 36.09 63.93'],
  [0, 1, 'M36.61 4.11 A30 30 0 1 1 31.39 4.11'],
])('segment %i of %i is %s', (index, count, path) => {
  expect(ringArc(index, count)).toBe(path)
})
