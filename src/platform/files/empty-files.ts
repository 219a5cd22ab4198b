import 'fake-indexeddb/auto'
import { files } from '@/platform/files'

/** Empties the app's real file layer. For unit tests: `beforeEach(clearFiles)`. */
export async function clearFiles(): Promise<void> {
  await files.load()
  for (const folder of [files.documentsDir, files.cacheDir]) {
    for (const name of files.list(folder)) await files.remove(`${folder}/${name}`)
  }
}
