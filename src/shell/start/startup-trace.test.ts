import { beforeEach, expect, it, vi } from 'vitest'

const START = Date.UTC(2026, 2, 9, 8)

let written: string[]

/** Reloads the module, because the trace starts when it is loaded. */
async function startTrace() {
  vi.resetModules()
  const { files } = await import('@/platform/files')
  written = []
  vi.spyOn(files, 'write').mockImplementation(
    async (_path, text) => void written.push(String(text)),
  )
  return import('./startup-trace')
}

/** Simulates a blocked main thread: time passes, but no timer fires. */
const block = (ms: number) => vi.setSystemTime(Date.now() + ms)

const saved = () => JSON.parse(written.at(-1) ?? 'null')

beforeEach(() => {
  vi.useFakeTimers({ now: START })
  vi.stubGlobal('fetch', async () => {
    vi.setSystemTime(Date.now() + 7)
    return 'answer'
  })
})

it('records marks, requests without the ids in them, and when the main thread was blocked', async () => {
  const trace = await startTrace()
  vi.advanceTimersByTime(1000)
  block(1000)
  vi.advanceTimersByTime(100)
  trace.traceMark('one')
  expect(await fetch('https://a.example:81/feed/v1/hosts?id=secret')).toBe('answer')
  await fetch(new URL('https://a.example/'))
  await expect(trace.traced('work', () => Promise.reject(new Error('no')))).rejects.toThrow('no')
  vi.advanceTimersByTime(13_000)

  expect(written).toHaveLength(1)
  expect(saved()).toEqual({
    at: '2026-03-09T08:00:00.000Z',
    entries: [
      { t: 1100, stall: 1000, during: '启动' },
      { t: 2100, mark: 'one' },
      { t: 2100, mark: '请求 a.example:81/feed/v1 发出' },
      { t: 2107, mark: '请求 a.example:81/feed/v1 回来' },
      { t: 2107, mark: '请求 a.example/ 发出' },
      { t: 2114, mark: '请求 a.example/ 回来' },
      { t: 2114, mark: 'work 开始' },
      { t: 2114, mark: 'work 结束' },
    ],
  })
})

it('stops after a minute, even if the main thread was blocked until then', async () => {
  const trace = await startTrace()
  vi.advanceTimersByTime(29_000)
  expect(written).toHaveLength(1)
  block(32_000)
  vi.advanceTimersByTime(100)
  expect(written).toHaveLength(2)
  expect(saved().entries).toMatchObject([{ stall: 32_000 }])

  trace.traceMark('late')
  await fetch('https://a.example/')
  vi.advanceTimersByTime(60_000)
  expect(written).toHaveLength(2)
  expect(saved().entries).toHaveLength(1)
})
