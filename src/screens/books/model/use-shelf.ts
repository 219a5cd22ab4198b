import { useEffect, useState } from 'react'
import type { Book } from '@/books/items'
import { bookShelf } from '@/books/service/shelf'
import { identityOf, type Shelf } from '@/books/sources/shelf'
import type { StudyLang } from '@/core/lang/packs'
import { useNotice } from '@/core/state/notice'

/** Debounces the search while the user types. */
const SEARCH_PAUSE_MS = 400

export const SHELF_FAILED = '书架暂时取不到，过一会儿再试'

type Pages = Shelf & {
  /** Number of the last loaded page, from 1. */
  page: number
  isAdding: boolean
}

/** The result for a language and a query; `pages` is null if no library could be reached. */
type Found = { key: string; pages: Pages | null }

export type ShelfState =
  | { state: 'loading' }
  | { state: 'failed'; retry: () => void }
  | { state: 'ready'; books: readonly Book[]; more: { isAdding: boolean; add: () => void } | null }

/** Loads the libraries' books in a language, page by page. */
export function useShelf(lang: StudyLang, query: string): ShelfState {
  const key = `${lang} ${query}`
  const [found, setFound] = useState<Found | null>(null)
  const isLoaded = found?.key === key
  useEffect(() => {
    if (isLoaded) return
    let isLatest = true
    async function load() {
      const first = await bookShelf(lang, 1, query)
      if (!isLatest) return
      setFound({ key, pages: first && { ...first, page: 1, isAdding: false } })
      const whole = await first?.whole
      if (whole) setFound(updatePages(key, pages => withBooks(pages, whole)))
    }
    const timer = setTimeout(load, query === '' ? 0 : SEARCH_PAUSE_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [isLoaded, key, lang, query])

  async function add(page: number): Promise<void> {
    setFound(updatePages(key, pages => ({ ...pages, isAdding: true })))
    const next = await bookShelf(lang, page, query)
    if (!next) useNotice.getState().show(SHELF_FAILED)
    const shelf = (await next?.whole) ?? next
    setFound(
      updatePages(key, pages => ({
        ...(shelf ? { ...withBooks(pages, shelf), page } : pages),
        isAdding: false,
      })),
    )
  }

  if (!isLoaded) return { state: 'loading' }
  if (!found.pages) return { state: 'failed', retry: () => setFound(null) }
  const { books, more, page, isAdding } = found.pages
  return { state: 'ready', books, more: more ? { isAdding, add: () => void add(page + 1) } : null }
}

/** Updates the pages, unless others are shown in the meantime. */
const updatePages =
  (key: string, change: (pages: Pages) => Pages) =>
  (found: Found | null): Found | null =>
    found?.key === key && found.pages ? { key, pages: change(found.pages) } : found

/** Appends new books, so that nothing moves below the user's finger. */
function withBooks(pages: Pages, { books, more }: Shelf): Pages {
  const listed = new Set(pages.books.map(identityOf))
  const added = books.filter(book => !listed.has(identityOf(book)))
  return { ...pages, books: [...pages.books, ...added], more }
}
