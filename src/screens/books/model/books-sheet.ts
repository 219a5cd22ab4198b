import { useLayoutEffect } from 'react'
import type { Book } from '@/books/items'
import type { StudyLang } from '@/core/lang/packs'
import { createUserStore } from '@/core/state/create-store'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'

/** A book can be heard, read or both. */
export type BookSide = 'audio' | 'text'

/** Which books the shelf shows. */
export type BookKind = 'all' | BookSide

export type OpenBook = {
  book: Book
  /** The language in which it is studied. */
  lang: StudyLang
  side: BookSide
}

type State = {
  isOpen: boolean
  shelf: 'official' | 'mine'
  /** Null: the language that the user studies. */
  lang: StudyLang | null
  kind: BookKind
  query: string
  book: OpenBook | null
}

type BooksSheet = State & {
  show(): void
  close(): void
  patch(change: Partial<State>): void
}

/** The page of books. Closed, it remembers what it showed, except for the book. */
export const useBooksSheet = createUserStore<BooksSheet>('booksSheet', set => ({
  isOpen: false,
  shelf: 'official',
  lang: null,
  kind: 'all',
  query: '',
  book: null,
  show: () => set({ isOpen: true }),
  close: () => set({ isOpen: false, book: null }),
  patch: change => set(change),
}))

const SHOWN = 'books'

/**
 * A chapter that is reloaded still leads back to its book. Who opens the page below anew wants that
 * page.
 */
export function useBooksOverReload(isNew: boolean): void {
  const { isOpen, shelf, lang, kind, query, book, patch } = useBooksSheet()
  useLayoutEffect(() => {
    if (!isNew) patch(keptOverReload<State>(SHOWN) ?? {})
  }, [isNew, patch])
  useKeepOverReload(SHOWN, { isOpen, shelf, lang, kind, query, book } satisfies State)
}

export const openBook = (book: Book, lang: StudyLang): void =>
  useBooksSheet.getState().patch({ book: { book, lang, side: book.audio ? 'audio' : 'text' } })
