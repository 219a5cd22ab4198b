import { expect, it, vi } from 'vitest'
import { hrefOf } from './href'
import { unmarked } from './private-params'

it("keeps a private feed's URL out of the page's URL", () => {
  const kept = new Map<string, string>()
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  })
  const id = 'rss:https://a.example/private/4f9a81c2d07be6/feed.xml#1'
  const [, , page = ''] = hrefOf('H48', { id }).split('/')
  expect(page).not.toContain('4f9a81c2d07be6')
  expect(unmarked(decodeURIComponent(page))).toBe(id)
  expect(hrefOf('H48', { id: 'rss:x' })).toBe('/episode/rss%3Ax')
  vi.unstubAllGlobals()
})
