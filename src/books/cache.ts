import { boundedFolder } from '@/core/files/bounded-folder'
import { files } from '@/platform/files'

// Caches the libraries' responses on disk, which also serves them offline.

const answers = boundedFolder('cache/books', 400)

type CachedAnswer = { text: string; at: number }

/** Returns null if nothing readable is cached. */
export async function readAnswer(key: string): Promise<CachedAnswer | null> {
  const path = answers.pathOf(key, 'json')
  const at = files.info(path)?.modifiedAt
  const text = await files.readText(path).catch(() => null)
  return text === null || at === undefined ? null : { text, at }
}

export const keepAnswer = (key: string, text: string): Promise<void> =>
  answers.keep(answers.pathOf(key, 'json'), text)

export const { usage: bookCacheUsage, clear: clearBookCache } = answers
