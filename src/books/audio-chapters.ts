import { getItem } from '@/core/db/accessors/items'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'

/** A chapter of an audiobook by its book, whose id may hold colons, and its number from 0. */
export const bookAudioKey = (bookId: string, at: number): ItemKey => `book:${bookId}:a${at}`

export function parseBookAudioKey(key: ItemKey): { bookId: string; at: number } | null {
  const [, bookId, at] = /^book:(.+):a(\d+)$/s.exec(key) ?? []
  return bookId ? { bookId, at: Number(at) } : null
}

/** The chapter after this one, or null when there is none to be heard. */
export function nextBookAudioKey(db: Db, key: ItemKey): ItemKey | null {
  const chapter = parseBookAudioKey(key)
  const next = chapter && bookAudioKey(chapter.bookId, chapter.at + 1)
  return next && getItem(db, next)?.audioUrl ? next : null
}
