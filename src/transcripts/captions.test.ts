import { beforeEach, expect, it } from 'vitest'
import { writeJson } from '@/core/files/study-cache'
import { resetAllStores } from '@/core/state/create-store'
import { clearFiles } from '@/platform/files/empty-files'
import { captionCues, captionsFile, loadCaptions, saveCaptions, useCaptionsRev } from './captions'
import { cueList } from './subtitles/cue'

beforeEach(async () => {
  await clearFiles()
  resetAllStores()
})

const about = { videoId: 'v', lang: 'ja', kind: 'asr', label: '日本語', at: 5 } as const

it('returns saved captions as plain numbered cues', async () => {
  const ruby = [{ start: 0, end: 1, reading: 'あめ' }]
  const cues = cueList([{ begin: 100, end: 900, text: '雨だ', ruby, times: [1, 2] }])
  await saveCaptions('a', { ...about, cues })
  const saved = await loadCaptions('a')
  expect(saved).toEqual({ v: 1, ...about, cues: [{ begin: 100, end: 900, text: '雨だ' }] })
  expect(captionCues(saved!)).toEqual([{ index: 0, begin: 100, end: 900, text: '雨だ', ruby: [] }])
})

it('splits an endless caption between words', () => {
  const text = Array(1500).fill('rain').join(' ')
  const lines = captionCues({ v: 1, ...about, cues: [{ begin: 0, end: 1000, text }] })
  expect(lines.every(line => line.text.length <= 1000)).toBe(true)
  expect(lines.map(line => line.text).join(' ')).toBe(text)
})

it('raises the revision of an item when its captions are saved', async () => {
  await saveCaptions('a', { ...about, cues: [] })
  await saveCaptions('a', { ...about, cues: [] })
  await saveCaptions('b', { ...about, cues: [] })
  expect(useCaptionsRev.getState().rev).toEqual({ a: 2, b: 1 })
})

const line = { begin: 0, end: 1, text: 'x' }

it.each([
  ['a later version', { v: 2, ...about, cues: [line] }, null],
  ['no lines', { v: 1, ...about, cues: [] }, null],
  ['no list of lines', { v: 1, ...about, cues: 'x' }, null],
  ['no language', { v: 1, ...about, lang: undefined, cues: [line] }, null],
  ['one broken line', { v: 1, ...about, cues: [{ ...line, begin: null }, line] }, [line]],
])('reads a file with %s', async (_, file, cues) => {
  await writeJson(captionsFile('a'), file)
  expect((await loadCaptions('a'))?.cues ?? null).toEqual(cues)
})
