import { readFileSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { bundledRules, loadEntries, readBundledJson } from './setup'

vi.mock('@/platform/assets', () => ({ assets: {} }))

it('reads a word list once for all callers, when it is first needed', async () => {
  const list = { entries: { ケーキ: 'cake' }, more: 1 }
  const read = vi.fn(async (_path: string): Promise<unknown> => list)
  const onLoad = vi.fn()
  const load = loadEntries('/a.json', '没读到', read, onLoad)
  const calls = [load(), load()]
  expect(read).not.toHaveBeenCalled()
  for (const call of [...calls, load()]) expect(await call).toBe(list.entries)
  expect(read.mock.calls).toEqual([['/a.json']])
  expect(onLoad.mock.calls).toEqual([[list]])
})

it.each([
  ['is not there', () => Promise.reject(new Error('status 404')), 'status 404'],
  ['has no entries', async () => ({ words: {} }), '文件里没有 entries'],
  ['has a list for entries', async () => ({ entries: [] }), '文件里没有 entries'],
])('gives null for a file that %s, and reads again at the next call', async (_, fail, reason) => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const read = vi.fn<() => Promise<unknown>>(async () => ({ entries: {} }))
  read.mockImplementationOnce(fail)
  const load = loadEntries('/a.json', '没读到', read)
  expect(await Promise.all([load(), load()])).toEqual([null, null])
  expect(warn.mock.calls).toEqual([['[Tavolin] 没读到：', new Error(reason)]])
  warn.mockRestore()
  expect(await load()).toEqual({})
})

it('refuses a word list that the app does not have', async () => {
  await expect(readBundledJson('/dict/a.json')).rejects.toThrow(
    '安装包里没有这份词表：/dict/a.json',
  )
})

it('has short English for katakana words', () => {
  const { entries } = JSON.parse(readFileSync('assets/dict/kata-en.dat', 'utf8'))
  expect(entries).toMatchObject({
    コーヒー: 'coffee',
    マンション: 'condominium',
    クレーム: 'complaint',
  })
  const words = Object.entries<string>(entries)
  expect(words.length).toBeGreaterThan(10_000)
  expect(words.filter(([word, text]) => !/^[ァ-ヶー]+$/.test(word) || text.length > 24)).toEqual([])
})

it('has Chinese for Japanese words', () => {
  const { entries } = JSON.parse(readFileSync('assets/dict/zh-gloss.dat', 'utf8'))
  expect(entries).toMatchObject({
    食べる: ['吃'],
    経済: ['经济'],
    手紙: ['信'],
    '辛い|からい': ['辣'],
  })
  // How a word is used in a line is told with the Japanese around it.
  const glosses = Object.entries<string[]>(entries).filter(([word]) => !word.startsWith('＿'))
  const japanese = glosses.filter(([, chinese]) => /[ぁ-んァ-ヶ]/.test(chinese.join('')))
  expect(japanese).toEqual([])
})

it('keeps one set of rules, with the words for learners', async () => {
  expect(bundledRules()).toBe(bundledRules())
  expect((await bundledRules()).rules.rules.every(rule => rule.mean)).toBe(true)
})
