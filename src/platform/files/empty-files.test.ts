import { beforeEach, expect, it } from 'vitest'
import { files } from '@/platform/files'
import { clearFiles } from './empty-files'

beforeEach(clearFiles)

it.each(['first', 'second'])('the %s test finds no files', async () => {
  expect([files.list(files.documentsDir), files.list(files.cacheDir)]).toEqual([[], []])
  await files.write(`${files.documentsDir}/a.json`, '{}')
  await files.write(`${files.cacheDir}/b/c`, '')
})
