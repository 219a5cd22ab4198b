import type { BookImport } from '@/books/import/import-books'
import { pickAndImportBooks } from '@/books/import/pick-books'
import { db } from '@/core/db/open'
import { dataOwner } from '@/core/gate/data-owner'
import { createUserStore } from '@/core/state/create-store'

type OwnImport = {
  isRunning: boolean
  /** What the last import left out. */
  failed: BookImport['failed']
  start(): Promise<void>
  /** For when the user has seen it. */
  forgetFailed(): void
}

/** The import of the user's own books, which goes on while they look at other shelves. */
export const useOwnImport = createUserStore<OwnImport>('ownImport', set => ({
  isRunning: false,
  failed: [],
  async start() {
    const owner = dataOwner(db).id
    const result = await pickAndImportBooks(db, () => set({ isRunning: true }))
    // By now the app can be another user's.
    if (dataOwner(db).id !== owner) return
    set({ isRunning: false, ...(result && { failed: result.failed }) })
  },
  forgetFailed: () => set({ failed: [] }),
}))
