import { expect, it } from 'vitest'
import { cueAt, nextCueIndex, overlapCueIndex, prevCueIndex } from './cue-search'

const span = (begin: number, end: number) => ({ begin, end })
const cues = [span(1000, 2000), span(3000, 4000)]

it.each([
  // position, current, before, after
  [500, -1, -1, 0],
  [999, -1, -1, 0],
  [1000, 0, -1, 1],
  [2000, -1, -1, 1],
  [3500, 1, 0, -1],
  [9000, -1, 0, -1],
])('finds the cues around %d ms', (position, current, previous, next) => {
  expect(cueAt(cues, position)).toBe(current)
  expect(prevCueIndex(cues, position)).toBe(previous)
  expect(nextCueIndex(cues, position)).toBe(next)
})

it('picks the last of several cues that begin together', () => {
  expect(cueAt([span(1000, 3000), span(1000, 1200)], 1100)).toBe(1)
  expect(cueAt([span(1000, 3000), span(1000, 1200)], 1500)).toBe(-1)
})

it.each([
  [[span(0, 1000), span(900, 3000)], 800, 1000, 0],
  [[span(0, 900), span(900, 3000)], 800, 1000, 1],
  [[span(90, 1000)], 0, 100, -1],
  [[span(0, 50)], 60, 100, -1],
  [[], 0, 100, -1],
])('finds in %j the cue that overlaps most with %d to %d ms', (list, begin, end, index) => {
  expect(overlapCueIndex(list, begin, end)).toBe(index)
})
