import { expect, it } from 'vitest'
import { placeFigures } from './figure-places'

it('places pictures before, between and after paragraphs, never inside one', () => {
  const paragraphs = [{ start: 0 }, { start: 3 }]
  const pictures = [0, 2, 3, 5].map(at => ({ at }))
  expect(placeFigures(paragraphs, pictures)).toEqual([0, 1, 1, 2])
})
