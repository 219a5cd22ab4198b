import { beforeEach, expect, it, vi } from 'vitest'
import { savePrep } from '@/core/db/accessors/prep-tasks'
import { db } from '@/core/db/open'
import { releaseTokenizerIfIdle } from './release'
import { configureTokenizer, loadTokenizer } from './service'

vi.mock('react-native', () => ({}))
vi.mock('@/core/db/open', async () => ({
  db: await (await import('@/core/db/testing')).openTestDb(),
}))

const info = vi.spyOn(console, 'info').mockImplementation(() => {})

let endRead: (error: Error) => void = () => {}

beforeEach(() => {
  info.mockClear()
  configureTokenizer({
    readFile: () => new Promise((_, reject) => (endRead = reject)),
    fixReadings: tokens => tokens,
  })
})

it('keeps the tokenizer while it loads and while an episode is being prepared', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const loading = loadTokenizer()
  expect(await releaseTokenizerIfIdle()).toBe(false)
  endRead(new Error('gone'))
  await expect(loading).rejects.toThrow()
  expect(await releaseTokenizerIfIdle()).toBe(true)

  savePrep(db, 'a', { state: 'queued' })
  expect(await releaseTokenizerIfIdle()).toBe(true)
  savePrep(db, 'a', { state: 'running' })
  expect(await releaseTokenizerIfIdle()).toBe(false)
  expect(info.mock.calls.flat()).toEqual([
    '[Tavolin] 词典正在加载，不放词典',
    '[Tavolin] 已放掉词典',
    '[Tavolin] 已放掉词典',
    '[Tavolin] 有准备任务在跑，不放词典',
  ])
})
