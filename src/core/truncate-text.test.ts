import { expect, it } from 'vitest'
import { truncateText } from './truncate-text'

it.each([
  ['日本語', 2, '日本'],
  ['日本語', 3, '日本語'],
  ['旅行😀', 3, '旅行'],
  ['家👨‍👩‍👧', 6, '家'],
  ['🇯🇵🇨🇳', 6, '🇯🇵'],
  ['か\u3099き', 1, ''],
])('truncates %s to whole characters within %i units', (text, maxUnits, expected) => {
  expect(truncateText(text, maxUnits)).toBe(expected)
})
