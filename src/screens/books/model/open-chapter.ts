import { readBookText } from '@/books/book-texts'
import { localAsBook, localBookId, localBookOf } from '@/books/import/local-books'
import { type AudioChapter, type Book, parseBookDocKey, saveAudioChapters } from '@/books/items'
import { noteBook } from '@/books/reading-shelf'
import { bookText, type LoadedText } from '@/books/service/text'
import type { BookChapter } from '@/books/sources/chapters'
import { remapChaptersIfChanged, saveTextChapter, textChapterOf } from '@/books/text-chapters'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { openItem } from '@/feeds/source/actions'
import { go } from '@/nav/navigate-ops'
import { playInPlace } from '@/playback/queue/play-queue'
import type { OpenBook } from './books-sheet'

/** Restores a chapter of an imported book to the library. Returns false if the book is gone. */
export async function restoreChapter(itemKey: ItemKey): Promise<boolean> {
  const local = localBookOf(db, itemKey)
  const at = parseBookDocKey(itemKey)?.chapter
  if (!local || at === undefined) return false
  const chapters = await readBookText(localBookId(local.id))
  if (!chapters?.[at]) return false
  const book = localAsBook(local)
  saveTextChapter(db, book, textChapterOf(book, chapters, at))
  return true
}

/** Loads a book's text, and moves saved positions and lines if its chapters have changed. */
export async function loadBookText(book: Book): Promise<LoadedText> {
  const text = await bookText(book)
  remapChaptersIfChanged(db, book, text.chapters)
  return text
}

/** Opens a chapter in the article reader, at the saved position. */
export function readChapter(
  { book, lang }: OpenBook,
  chapters: readonly BookChapter[],
  at: number,
): void {
  const key = saveTextChapter(db, book, textChapterOf(book, chapters, at))
  noteBook(db, book, lang, at)
  openItem(key)
  go('H53', { id: key })
}

/** Opens a chapter of the recording in the player. */
export function playChapter(
  { book, lang }: OpenBook,
  chapters: readonly AudioChapter[],
  at: number,
): void {
  const key = saveAudioChapters(db, book, chapters)[at]!
  noteBook(db, book, lang)
  openItem(key)
  playInPlace(key)
  go('H21', { id: key })
}
