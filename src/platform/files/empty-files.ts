import 'fake-indexeddb/auto'
import { files } from '@/platform/files'

/** For unit tests: `beforeEach(emptyFiles)` gives each one the real file layer, with nothing in it. */
export async function emptyFiles(): Promise<void> {
  await files.load()
  for (const folder of [files.documentsDir, files.cacheDir]) {
    for (const name of files.list(folder)) await files.remove(`${folder}/${name}`)
  }
}
