import { beforeEach, expect, it, vi } from 'vitest'
import { plainStudyCues, type StudyCue } from '@/analysis/item-study'
import { indexLines, linesOf } from '@/core/db/accessors/transcript-lines'
import type { Db } from '@/core/db/database'
import { items } from '@/core/db/schema'
import { openTestDb } from '@/core/db/testing'
import { writeJson } from '@/core/files/study-cache'
import { setDataOwner } from '@/core/gate/data-owner'
import { clearFiles } from '@/platform/files/empty-files'
import { cueList } from '@/transcripts/subtitles/cue'
import { saveLocalTranscript, transcriptCacheName } from '@/transcripts/transcript-files'
import {
  backfillLines,
  indexCues,
  indexStudy,
  type LineSource,
  resetBackfillForTest,
} from './line-index'

vi.mock('@/platform/assets', () => ({ assets: {} }))
vi.mock('@/core/db/accessors/transcript-lines', { spy: true })
vi.mock('@/core/db/open', async () => ({
  db: await (await import('@/core/db/testing')).openTestDb(),
}))

let db: Db
beforeEach(async () => {
  await clearFiles()
  resetBackfillForTest()
  db = await openTestDb()
})

const cuesOf = (...texts: string[]) =>
  cueList(texts.map((text, i) => ({ begin: i * 1000, end: i * 1000 + 900, text, ruby: [] })))

const studied = (text: string, ...cats: string[]): StudyCue => {
  const [cue] = plainStudyCues(cuesOf(text))
  const hits = cats.map(cat => ({ cat }) as StudyCue['analysis']['hits'][number])
  return { ...cue!, kanjiLine: `${text}字`, analysis: { ...cue!.analysis, hits } }
}

it('rewrites the lines of an item only if they have changed', () => {
  const writes = (index: () => void) => {
    vi.mocked(indexLines).mockClear()
    index()
    return vi.mocked(indexLines).mock.calls.length > 0
  }
  expect(writes(() => indexCues(db, 'a', cuesOf('一', '二')))).toBe(true)
  expect(writes(() => indexCues(db, 'a', cuesOf('一', '二')))).toBe(false)
  expect(writes(() => indexCues(db, 'a', cuesOf('一', '三')))).toBe(true)
  expect(linesOf(db, 'a').map(({ text }) => text)).toEqual(['一', '三'])

  expect(writes(() => indexStudy(db, 'a', [studied('漢', 'zoku', 'kansai')]))).toBe(true)
  expect(linesOf(db, 'a')).toEqual([{ ms: 0, text: '漢字', cats: 'zoku kansai' }])
  expect(writes(() => indexStudy(db, 'a', [studied('漢', 'zoku', 'kansai')]))).toBe(false)
  expect(writes(() => indexCues(db, 'a', cuesOf('漢字')))).toBe(false)
  expect(writes(() => indexStudy(db, 'a', [studied('漢')]))).toBe(true)
  expect(linesOf(db, 'a')[0]!.cats).toBe('')
})

const addItems = (...keys: string[]) =>
  db
    .insert(items)
    .values(
      keys.map(key => ({
        ...{ key, sourceKey: 's', title: key },
        kind: key === 'text' ? ('article' as const) : ('episode' as const),
        transcript: JSON.stringify({ url: 'u', type: 'text/vtt' }),
      })),
    )
    .run()

const srt = '1\n00:00:01,000 --> 00:00:02,000\n一\n'

it('indexes the transcripts that are on the device, once', async () => {
  addItems('local', 'cached', 'nowhere', 'text')
  await saveLocalTranscript('local', srt)
  await saveLocalTranscript('text', srt)
  await writeJson(transcriptCacheName('cached'), { url: 'u', srt })
  const first = backfillLines(db)
  expect(backfillLines(db)).toBe(first)
  expect(await first).toBe(2)
  expect(['local', 'cached', 'text'].map(key => linesOf(db, key).length)).toEqual([1, 1, 0])

  await saveLocalTranscript('nowhere', srt)
  expect(await backfillLines(db)).toBe(0)
})

it('continues after an item that fails, and where it was stopped', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  addItems('a', 'b?token=geheim', 'c', 'd')
  const read: string[] = []
  const source: LineSource = {
    filterReadable: async keys => keys,
    async read({ key }) {
      read.push(key)
      if (key.startsWith('b')) throw new Error('broken')
      return cuesOf('x')
    },
  }
  expect(await backfillLines(db, source, () => read.length === 3)).toBe(2)
  expect(warn).toHaveBeenCalledOnce()
  expect(warn.mock.calls.join()).not.toContain('geheim')
  expect(await backfillLines(db, source)).toBe(1)
  expect(read).toEqual(['a', 'b?token=geheim', 'c', 'b?token=geheim', 'd'])
})

it("indexes each user's own items", async () => {
  addItems('first')
  const source: LineSource = {
    filterReadable: async keys => keys,
    async read({ key }) {
      if (key === 'first') {
        db.delete(items).run()
        setDataOwner(db, { id: 'next', email: '' })
        addItems('second')
      }
      return cuesOf('x')
    },
  }
  expect(await backfillLines(db, source)).toBe(0)
  expect(await backfillLines(db, source)).toBe(1)
  expect(['first', 'second'].map(key => linesOf(db, key).length)).toEqual([0, 1])
  setDataOwner(db, { id: 'third', email: '' })
  addItems('third')
  expect(await backfillLines(db, source)).toBe(1)
})
