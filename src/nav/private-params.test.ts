import { expect, it, vi } from 'vitest'
import { hrefOf } from './href'
import { unmaskSecret } from './private-params'

it("keeps a private feed's URL out of the page's URL", () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  const id = 'rss:https://a.example/private/4f9a81c2d07be6/feed.xml#1'
  const [, , page = ''] = hrefOf('H48', { id }).split('/')
  expect(page).not.toContain('4f9a81c2d07be6')
  expect(unmaskSecret(decodeURIComponent(page))).toBe(id)
  expect(hrefOf('H48', { id: 'rss:x' })).toBe('/episode/rss%3Ax')
  vi.unstubAllGlobals()
})
