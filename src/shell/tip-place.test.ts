import { expect, it } from 'vitest'
import { tipPlace } from './tip-place'

const PHONE = { width: 390, height: 844 }
const NARROW = { width: 300, height: 600 }
const button = (x: number, y: number) => ({ x, y, width: 44, height: 44 })

it.each([
  ['below its middle', button(173, 100), PHONE, { left: 55, top: 152, width: 280 }],
  ['inside the right side', button(337, 100), PHONE, { left: 94, top: 152, width: 280 }],
  ['inside the left side', button(8, 100), PHONE, { left: 16, top: 152, width: 280 }],
  ['as wide as a narrow page', button(8, 100), NARROW, { left: 16, top: 152, width: 268 }],
  ['above it at the foot of the page', button(8, 760), PHONE, { left: 16, top: 692, width: 280 }],
])('a tip goes %s', (_, anchor, window, place) => {
  expect(tipPlace(anchor, 60, window, 16)).toEqual(place)
})
