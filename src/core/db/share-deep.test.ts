import { expect, it } from 'vitest'
import { shareDeep } from './share-deep'

const date = new Date(0)

it.each([
  ['equal rows', [{ a: 1, b: { c: [Number.NaN] } }], [{ a: 1, b: { c: [Number.NaN] } }]],
  ['the same date', { at: date }, { at: date }],
])('returns the previous object for %s', (_, previous, next) => {
  expect(shareDeep(previous, next)).toBe(previous)
})

it.each([
  ['a shorter list', [1, 2], [1]],
  ['a longer list', [1], [1, undefined]],
  ['a renamed field', { a: undefined }, { b: undefined }],
  ['another date', date, new Date(0)],
  ['minus zero', 0, -0],
  ['an array instead of an object', {}, []],
  ['null', {}, null],
])('returns the new object for %s', (_, previous, next) => {
  const shared = shareDeep(previous, next)
  expect(shared).not.toBe(previous)
  expect(shared).toStrictEqual(next)
})

it('keeps the unchanged parts of a changed object', () => {
  const previous = [
    { id: 1, data: { x: 1 } },
    { id: 2, data: { x: 2 } },
  ]
  const next = [{ id: 1, data: { x: 1 } }, { id: 3, data: { x: 2 } }, { id: 4 }]
  const shared = shareDeep(previous, next)
  expect(shared).toEqual(next)
  expect(shared[0]).toBe(previous[0])
  expect(shared[1]!.data).toBe(previous[1]!.data)
})
