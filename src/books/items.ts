import { itemKeysOf } from '@/core/db/accessors/items'
import { pruneLines } from '@/core/db/accessors/transcript-lines'
import type { Db } from '@/core/db/database'
import type { ItemKey, SourceKey } from '@/core/db/keys'
import { isAmong } from '@/core/db/many-rows'
import { items, progress } from '@/core/db/schema'
import { joinDot } from '@/core/labels'
import { bookAudioKey, parseBookAudioKey } from './audio-chapters'

// Books become studyable by their chapters, which are items of the library: articles to read,
// episodes to hear.

/**
 * Begins with where the book is from and a colon: "lv:" for a recording, "gut:" and "az:" for a
 * text, "local:" for a file of the user's own.
 */
export type BookId = string

/** Where a book's text is found: by a number, by an address, or by the id of a file's import. */
export type TextSource = { gutenberg: number } | { aozora: string } | { local: string }

export type Book = {
  id: BookId
  title: string
  /** Empty when unknown. */
  author: string
  cover: string | null
  /** Its recording, when there is one. */
  audio: { librivoxId: number; secs: number } | null
  text: TextSource | null
  about?: string
}

export type AudioChapter = {
  title: string
  audioUrl: string
  secs: number | null
  /** Who reads it; empty when unknown. */
  reader: string
}

export const bookSourceKey = (bookId: BookId): SourceKey => `book:${bookId}`

export const bookDocKey = (bookId: BookId, chapter: number): ItemKey => `book:${bookId}:${chapter}`

/** Only for keys of items: that of a book itself can end in a number too. */
export function parseBookDocKey(key: ItemKey): { bookId: BookId; chapter: number } | null {
  const [, bookId, chapter] = /^book:(.+):(\d+)$/s.exec(key) ?? []
  return bookId ? { bookId, chapter: Number(chapter) } : null
}

/** The page of a book's text on the web. */
export function bookLink({ text }: Pick<Book, 'text'>): string | null {
  if (!text || 'local' in text) return null
  return 'aozora' in text ? text.aozora : `https://www.gutenberg.org/ebooks/${text.gutenberg}`
}

/** Makes episodes of all chapters. Those that are there keep how far the user is. */
export function saveAudioChapters(
  db: Db,
  book: Book,
  chapters: readonly AudioChapter[],
  now = Date.now(),
): ItemKey[] {
  return db.transaction(tx =>
    chapters.map(({ title, audioUrl, secs, reader }, at) => {
      const key = bookAudioKey(book.id, at)
      const values = {
        sourceKey: bookSourceKey(book.id),
        kind: 'episode',
        title,
        summary: joinDot(book.title, reader),
        audioUrl,
        audioType: 'audio/mpeg',
        // What the player found out stays.
        durationSec: secs ?? undefined,
        imageUrl: book.cover,
        episode: at + 1,
      } as const
      tx.insert(items)
        // Lists show the newest first, and a book from its beginning.
        .values({ key, ...values, publishedAt: now - at })
        .onConflictDoUpdate({ target: items.key, set: values })
        .run()
      return key
    }),
  )
}

type Heard = { key: ItemKey; positionSec: number; finishedAt: number | null; readAt: number | null }

/** The chapter to go on with, by what was heard of the book last; null at its beginning and end. */
export function resumeAudioAt(chapters: readonly Heard[], count: number): number | null {
  let last: { at: number; readAt: number } | null = null
  for (const { key, positionSec, finishedAt, readAt } of chapters) {
    const chapter = parseBookAudioKey(key)
    if (!chapter || (positionSec <= 0 && finishedAt === null)) continue
    if (last && (readAt ?? 0) <= last.readAt) continue
    last = { at: chapter.at + (finishedAt === null ? 0 : 1), readAt: readAt ?? 0 }
  }
  return last && last.at < count ? last.at : null
}

export function removeBookItems(db: Db, bookId: BookId): void {
  db.transaction(tx => {
    const keys = itemKeysOf(tx, bookSourceKey(bookId))
    tx.delete(progress).where(isAmong(progress.itemKey, keys)).run()
    tx.delete(items).where(isAmong(items.key, keys)).run()
    pruneLines(tx, bookSourceKey(bookId))
  })
}
