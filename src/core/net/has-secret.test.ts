import { expect, it } from 'vitest'
import { containsSecretUrl, hasSecret } from './has-secret'

it.each([
  ['https://a.example/feed?page=2', false],
  ['https://a.example/feed?AuthToken=x', true],
  ['https://anna@a.example/feed', true],
  ['token=x', false],
  ['https://a.example/private/4f9a81c2d07be6/feed.xml', true],
  ['https://a.example/rss/private-4f9a81c2d07be6.xml', true],
  ['https://a.example/feed/token/0b8f1c52-9d5a-4f9a-81c2-6f9d0c6b1e11', true],
  ['https://a.example/members/x_Fk-39fKe02mPqLw/rss', true],
  // Many feeds have an id in their URL, which isn't a secret.
  ['https://a.example/0b8f1c52-9d5a-4f9a-81c2-6f9d0c6b1e11/feed.xml', false],
  ['https://a.example/private-equity-2024/episode-12', false],
  ['https://a.example/premium/20241201-understanding', false],
])('%s contains a secret: %s', (address, expected) => {
  expect(hasSecret(address)).toBe(expected)
  expect(containsSecretUrl(`rss:${address}#https://a.example/1`)).toBe(expected)
})
