import { expect, it } from 'vitest'
import { scrollFor } from './keep-in-view'

it.each([
  ['visible already', 50, 100, 300, 0, null],
  ['below: up to just above the edge', 400, 450, 300, 0, 166],
  ['below and taller than the view: its top stays visible', 400, 900, 300, 0, 392],
  ['above: down to just below the edge', 100, 150, 300, 200, 92],
  ['at the very top', 4, 50, 300, 20, 0],
  ['before the view is laid out', 400, 450, 0, 0, null],
])('scrolls to a word that is %s', (_, top, bottom, visibleHeight, offset, expected) => {
  expect(scrollFor(top, bottom, visibleHeight, offset)).toBe(expected)
})
