import { answer, openIndexedDb, storeAll } from '@/platform/indexed-db'
import { StorageError } from '@/platform/storage-errors'
import type { SaveFailure } from './types'

// IndexedDB holds the pages of a database file under [file id, page number], and the file's id
// under its name, so that renaming a file moves no pages. A file of many pages is read several
// times as fast in one piece: that lies under [file id, WHOLE], and single pages are newer.
const connect = () => openIndexedDb('databases', { files: {}, pages: {} })

const WHOLE = 'whole'
const MANY_PAGES = 256
/** By then the app has started, and is seldom needed for anything else at once. */
const GATHER_AFTER_MS = 10_000

/** Reads a file, which has no pages when there is none yet. */
export async function openStoredFile(
  name: string,
  onFailure: (failure: SaveFailure | null) => void,
): Promise<StoredFile> {
  const db = await connect()
  try {
    const transaction = db.transaction(['files', 'pages'])
    const id = await answer<string | undefined>(transaction.objectStore('files').get(name))
    if (id === undefined) return new StoredFile(db, name, crypto.randomUUID(), [], onFailure)
    const range = IDBKeyRange.bound([id], [id, []])
    const store = transaction.objectStore('pages')
    const [keys, records] = await Promise.all([
      answer<IDBValidKey[]>(store.getAllKeys(range)),
      answer<unknown[]>(store.getAll(range)),
    ])
    const numbers = keys.map(key => (key as [string, unknown])[1])
    const pages = await joinPages(new Map(records.map((record, i) => [numbers[i], record])))
    if (!pages) throw new StorageError('damaged', name)
    const file = new StoredFile(db, name, id, pages, onFailure)
    if (records.length > MANY_PAGES) setTimeout(() => file.gather(), GATHER_AFTER_MS)
    return file
  } catch (error) {
    db.close()
    throw error
  }
}

/** SQLite's header, on the first page, says how many pages of which size there have to be. */
async function joinPages(records: Map<unknown, unknown>): Promise<Uint8Array[] | null> {
  const kept = records.get(WHOLE)
  const whole = new Uint8Array(kept instanceof Blob ? await kept.arrayBuffer() : [])
  const first = records.get(0) ?? whole
  if (!(first instanceof Uint8Array) || first.length < 100) return null
  const header = new DataView(first.buffer, first.byteOffset)
  const pageSize = header.getUint16(16)
  const pageCount = header.getUint32(28)
  if (pageCount === 0 || pageCount > records.size + whole.length / pageSize) return null
  // A page past the end would have been deleted with the commit that cut it off.
  if ([...records.keys()].some(number => number !== WHOLE && Number(number) >= pageCount))
    return null
  const pages = Array.from(
    { length: pageCount },
    (_, i) => records.get(i) ?? whole.subarray(i * pageSize, (i + 1) * pageSize),
  )
  const isPage = (page: unknown) => page instanceof Uint8Array && page.length === pageSize
  return pages.every(isPage) ? (pages as Uint8Array[]) : null
}

export async function renameStoredFile(name: string, newName: string): Promise<void> {
  const db = await connect()
  try {
    const id = await answer<string>(db.transaction('files').objectStore('files').get(name))
    await storeAll(db, ['files'], store => {
      store('files').put(id, newName)
      store('files').delete(name)
    })
  } finally {
    db.close()
  }
}

const RETRY_MS = 2000

/**
 * Carries a file's commits to IndexedDB. A transaction there holds whole commits, and the next
 * one waits for it, so that what is stored is always the file as some commit left it.
 */
export class StoredFile {
  /** The numbers of the pages that IndexedDB doesn't have as they are now. */
  #unsaved = new Set<number>()
  #saving: Promise<void> | null = null

  constructor(
    private db: IDBDatabase | null,
    private readonly name: string,
    private readonly id: string,
    /** The file as of its last commit. */
    readonly pages: Uint8Array[],
    private readonly onFailure: (failure: SaveFailure | null) => void,
  ) {}

  /** Takes over the changed ones of a file's pages; those past its end are gone. */
  commit(pages: readonly Uint8Array[], changed: ReadonlySet<number>) {
    for (const number of changed) {
      this.#unsaved.add(number)
      if (number < pages.length) this.pages[number] = pages[number]!
    }
    this.pages.length = pages.length
    this.#saving ??= this.#save()
  }

  async saved() {
    await this.#saving
  }

  /** Stores all pages in one piece. */
  async gather() {
    while (this.#saving) await this.#saving
    this.#saving = this.#storeWhole()
      .catch(error => console.warn('[Tavolin] 数据库没合成一块：', error))
      .then(() => this.#save())
  }

  async #storeWhole() {
    if (!this.db) return
    const whole = new Blob(this.pages as BlobPart[])
    await storeAll(this.db, ['pages'], store => {
      const pages = store('pages')
      pages.delete(IDBKeyRange.bound([this.id, 0], [this.id, Number.POSITIVE_INFINITY]))
      pages.put(whole, [this.id, WHOLE])
    })
  }

  async #save() {
    // Once the running script has ended, all its commits go together.
    await null
    let hasFailed = false
    while (this.#unsaved.size > 0) {
      try {
        this.db ??= await this.#reconnect()
        await this.#store(this.db)
        if (hasFailed) this.onFailure(null)
        hasFailed = false
      } catch (error) {
        hasFailed = true
        const isDiskFull = error instanceof StorageError && error.code === 'diskFull'
        this.onFailure(isDiskFull ? 'diskFull' : 'unknown')
        await new Promise(resolve => setTimeout(resolve, RETRY_MS))
      }
    }
    this.#saving = null
  }

  async #store(db: IDBDatabase) {
    const numbers = this.#unsaved
    this.#unsaved = new Set()
    try {
      await storeAll(db, ['files', 'pages'], store => {
        store('files').put(this.id, this.name)
        const pages = store('pages')
        for (const number of numbers) {
          const page = this.pages[number]
          // A part of something longer would be stored with all of it.
          if (page) pages.put(page.slice(), [this.id, number])
          else pages.delete([this.id, number])
        }
        // Otherwise the browser waits for this script to have time again.
        pages.transaction.commit()
      })
    } catch (error) {
      for (const number of numbers) this.#unsaved.add(number)
      const isClosed = error instanceof DOMException && error.name === 'InvalidStateError'
      if (isClosed) this.db = null
      throw error
    }
  }

  /** The browser closes the connection when it clears the site's data: all is to be saved then. */
  async #reconnect() {
    const db = await connect()
    for (const number of this.pages.keys()) this.#unsaved.add(number)
    return db
  }
}
