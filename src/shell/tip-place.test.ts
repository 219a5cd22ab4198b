import { expect, it } from 'vitest'
import { tipPlace } from './tip-place'

const PHONE = { width: 390, height: 844 }
const NARROW = { width: 300, height: 600 }
const button = (x: number, y: number) => ({ x, y, width: 44, height: 44 })

it.each([
  ['below the middle of its anchor', button(173, 100), PHONE, { left: 55, top: 152, width: 280 }],
  [
    'within the right edge of the page',
    button(337, 100),
    PHONE,
    { left: 94, top: 152, width: 280 },
  ],
  ['within the left edge of the page', button(8, 100), PHONE, { left: 16, top: 152, width: 280 }],
  ['across a narrow page', button(8, 100), NARROW, { left: 16, top: 152, width: 268 }],
  [
    'above an anchor at the bottom of the page',
    button(8, 760),
    PHONE,
    { left: 16, top: 692, width: 280 },
  ],
])('places a tip %s', (_, anchor, window, place) => {
  expect(tipPlace(anchor, 60, window, 16)).toEqual(place)
})
