import { expect, it } from 'vitest'
import { smallSizeText, storageShares } from './storage-parts'

it.each([
  [
    [1_400_000_000, 860_000_000, 40_000_000],
    [61, 37, 2],
  ],
  [
    [0, 3000, 400_000],
    [0, 0, 0],
  ],
])('%j bytes give shares of %j per cent', (bytes, shares) => {
  expect(storageShares(bytes)).toEqual(shares)
})

it.each([
  [0, '0 KB'],
  [12_345, '12 KB'],
  [1_000_000, '1 MB'],
])('shows a cache of %i bytes as %s', (bytes, text) => {
  expect(smallSizeText(bytes)).toBe(text)
})
