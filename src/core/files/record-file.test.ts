import 'fake-indexeddb/auto'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { files } from '@/platform/files'
import { recordFile } from './record-file'

beforeAll(() => files.load())
afterEach(() => vi.restoreAllMocks())

const pathOf = (name: string) => `${files.documentsDir}/${name}`

it('saves in order, and skips all but the last waiting record', async () => {
  const write = files.write
  const written: unknown[] = []
  vi.spyOn(files, 'write').mockImplementation(async (path, content) => {
    // Each write is faster than the previous one.
    await new Promise(done => setTimeout(done, 30 - 10 * written.length))
    if (!path.endsWith('.copy.json')) written.push(content)
    await write(path, content)
  })
  const file = recordFile('order')
  const first = file.save({ n: 1 })
  await new Promise(done => setTimeout(done, 5))
  await Promise.all([first, file.save({ n: 2 }), file.save({ n: 3 })])
  expect(written).toEqual(['{"n":1}', '{"n":3}'])
  expect(file.readSync()).toEqual({ state: 'read', record: { n: 3 } })
})

it.each([
  ['cut-off', '{"n":'],
  ['emptied', ''],
  ['listed', '[1]'],
])(
  'reads the last complete record when the file is %s, and sets the file aside at the next save',
  async (how, text) => {
    const name = `damaged-${how}`
    const file = recordFile(name)
    expect(file.readSync()).toEqual({ state: 'missing' })
    await file.save({ n: 1 })
    await files.write(pathOf(`${name}.json`), text)
    expect(file.readSync()).toEqual({ state: 'read', record: { n: 1 } })

    await file.save({ n: 2 })
    expect(file.readSync()).toEqual({ state: 'read', record: { n: 2 } })
    expect(await files.readText(pathOf(`${name}.damaged.json`))).toBe(text)
  },
)

it('reports when nothing is readable', async () => {
  await files.write(pathOf('lost.json'), 'x')
  expect(recordFile('lost').readSync()).toEqual({ state: 'damaged' })
})

it('rejects a failed save, and continues with the next', async () => {
  const file = recordFile('full')
  vi.spyOn(files, 'write').mockRejectedValueOnce(new Error('disk full'))
  await expect(file.save({ n: 1 })).rejects.toThrow('disk full')
  await file.save({ n: 2 })
  expect(file.readSync()).toEqual({ state: 'read', record: { n: 2 } })
})
