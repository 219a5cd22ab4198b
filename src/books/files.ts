import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import { logReason } from '@/core/net/net-error'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'
import type { BookId } from './items'
import type { BookChapter } from './sources/chapters'

// The text of each of the user's own books, in a file that nothing but the user deletes.

const pathOf = (bookId: BookId) =>
  `${placePath('documents/books')}/${bookId.replace(/[^A-Za-z0-9_-]/g, '-')}.json`

/** Null when it is gone or can't be read. */
export async function readBookText(bookId: BookId): Promise<BookChapter[] | null> {
  const text = await files.readText(pathOf(bookId)).catch(() => null)
  return text === null ? null : readChapters(parseJson(text))
}

export const writeBookText = (bookId: BookId, chapters: readonly BookChapter[]): Promise<void> =>
  files.write(pathOf(bookId), JSON.stringify(chapters))

/** What can't be deleted takes up space but does no harm. */
export const removeBookText = (bookId: BookId): Promise<void> =>
  files
    .remove(pathOf(bookId))
    .catch(error => console.warn('[Tavolin] 书的正文没删掉：', logReason(error)))

/** Stored chapters; null when there is none. */
export function readChapters(stored: unknown): BookChapter[] | null {
  const chapters = Array.isArray(stored) ? stored.filter(isChapter) : []
  return chapters.length > 0 ? chapters : null
}

const isChapter = (value: unknown): value is BookChapter =>
  isRecord(value) &&
  typeof value.title === 'string' &&
  Array.isArray(value.paras) &&
  value.paras.every(para => typeof para === 'string')
