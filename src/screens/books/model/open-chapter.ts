import { type AudioChapter, saveAudioChapters, saveTextChapter } from '@/books/items'
import { noteBook } from '@/books/reading-shelf'
import type { BookChapter } from '@/books/sources/chapters'
import { db } from '@/core/db/open'
import { openItem } from '@/feeds/source/actions'
import { go } from '@/nav/navigate-ops'
import { IMAGES_KEPT, paragraphLines } from '../../article/article-text'
import type { OpenBook } from './books-sheet'
import { partName } from './labels'

/** Opens a chapter in the article reader, where the user left off. */
export function readChapter(
  { book, lang }: OpenBook,
  chapters: readonly BookChapter[],
  at: number,
): void {
  const { title, paras } = chapters[at]!
  const key = saveTextChapter(db, book, {
    at,
    title: chapters.length > 1 ? partName(title, at) : book.title,
    articleText: [IMAGES_KEPT, ...paragraphLines(paras)].join('\n'),
  })
  noteBook(db, book, lang, at)
  openItem(key)
  go('H53', { id: key })
}

/** Opens a chapter of the recording in the player. */
export function hearChapter(
  { book, lang }: OpenBook,
  chapters: readonly AudioChapter[],
  at: number,
): void {
  const key = saveAudioChapters(db, book, chapters)[at]!
  noteBook(db, book, lang)
  openItem(key)
  go('H21', { id: key })
}
