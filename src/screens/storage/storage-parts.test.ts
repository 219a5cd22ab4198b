import { expect, it } from 'vitest'
import { storageShares } from './storage-parts'

it.each([
  [
    [1_400_000_000, 860_000_000, 40_000_000],
    [61, 37, 2],
  ],
  [
    [0, 0, 0],
    [0, 0, 0],
  ],
])('shares of %j are %j', (bytes, shares) => {
  expect(storageShares(bytes)).toEqual(shares)
})
