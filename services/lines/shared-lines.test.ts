import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'
import { setAccessToken } from '@/core/gate/access-token'
import { isShareable, lookUpShared, share } from '@/translate/shared-mt'
import { openDatabase } from '../database/database'
import { DATABASE_STEPS } from '../database/steps'
import { startHost } from '../host'
import { sharedLines } from './shared-lines'

const JA = { sourceLang: 'ja', lang: 'zh-Hans' } as const

it('gives a line to everybody who studies the same episode in the same languages', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavolin-lines-'))
  const database = await openDatabase(folder, DATABASE_STEPS)
  const route = sharedLines({ db: database.db, isSignedIn: token => token === 'good' })
  const host = await startHost({ port: 0, address: '127.0.0.1', names: [], routes: [route] })
  const { fetch } = globalThis
  const origin = `http://127.0.0.1:${host.port}`
  vi.stubGlobal('location', new URL(origin))
  const asked = vi.fn((path: string, init: RequestInit) => fetch(new URL(path, origin), init))
  vi.stubGlobal('fetch', asked)
  try {
    await share('podcast:1#a', JA, [['坂', '坡']])
    expect(asked).not.toHaveBeenCalled()

    setAccessToken(async () => 'good')
    const many = Array.from({ length: 450 }, (_, i) => [`線${i}`, `线${i}`] as const)
    await share('podcast:1#a', JA, [['坂', '坡'], ...many])
    expect(asked).toHaveBeenCalledTimes(3)
    await share('podcast:1#a', JA, [['坂', '坡道']])

    const texts = ['坂', '線449', '知らない']
    const found = [
      ['坂', '坡道'],
      ['線449', '线449'],
    ]
    expect([...(await lookUpShared('podcast:1#a', JA, texts))]).toEqual(found)
    expect((await lookUpShared('podcast:1#b', JA, texts)).size).toBe(0)
    expect((await lookUpShared('podcast:1#a', { ...JA, lang: 'en' }, texts)).size).toBe(0)
    setAccessToken(async () => 'bad')
    expect((await lookUpShared('podcast:1#a', JA, texts)).size).toBe(0)
  } finally {
    vi.unstubAllGlobals()
    await host.close()
    database.close()
    rmSync(folder, { recursive: true })
  }
})

it.each([
  ['podcast:917918570#guid-1', true],
  ['rss:https://a.example/feed.xml#guid-1', true],
  ['rss:https://a.example/feed.xml?token=abc#guid-1', false],
  ['podcast:917918570#', false],
  ['clip:1', false],
  ['book:a#1', false],
])('%s may be shared: %s', (key, may) => {
  expect(isShareable(key)).toBe(may)
})
