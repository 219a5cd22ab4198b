import { expect, it } from 'vitest'
import { hasSecret, holdsSecret } from './has-secret'

it.each([
  ['https://a.example/feed?page=2', false],
  ['https://a.example/feed?AuthToken=x', true],
  ['https://anna@a.example/feed', true],
  ['token=x', false],
])('%s lets anybody in: %s', (address, expected) => {
  expect(hasSecret(address)).toBe(expected)
  expect(holdsSecret(`rss:${address}#https://a.example/1`)).toBe(expected)
})
