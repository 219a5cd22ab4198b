import { getItem } from '@/core/db/accessors/items'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'

/** Key of an audiobook's chapter. `at` counts from 0; `bookId` may contain colons. */
export const bookAudioKey = (bookId: string, at: number): ItemKey => `book:${bookId}:a${at}`

export function parseBookAudioKey(key: ItemKey): { bookId: string; at: number } | null {
  const [, bookId, at] = /^book:(.+):a(\d+)$/s.exec(key) ?? []
  return bookId ? { bookId, at: Number(at) } : null
}

/** Returns the key of the next chapter, or null if there is none with audio. */
export function nextBookAudioKey(db: Db, key: ItemKey): ItemKey | null {
  const chapter = parseBookAudioKey(key)
  const next = chapter && bookAudioKey(chapter.bookId, chapter.at + 1)
  return next && getItem(db, next)?.audioUrl ? next : null
}
