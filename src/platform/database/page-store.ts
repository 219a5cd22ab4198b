import { answer, openIndexedDb, storeAll } from '@/platform/indexed-db'
import { StorageError } from '@/platform/storage-errors'
import type { SaveFailure } from './types'

// IndexedDB holds the pages of a database file under [file id, page number], and the file's id
// under its name, so that renaming a file moves no pages. Many pages are read several times as
// fast in one piece, so they are gathered in parts of PART_PAGES each, which lie under
// [file id, PART, number of the part]. A single page is newer than the part that it belongs to.
const connect = () => openIndexedDb('databases', { files: {}, pages: {} })

const PART = 'part'
/** Every commit waits while a part is written: small ones take a few milliseconds. */
const PART_PAGES = 128
/** Once all parts lay together in a Blob under [file id, WHOLE]; everything else is newer. */
const WHOLE = 'whole'
const MANY_PAGES = 256
/** By then the app has started, and is seldom needed for anything else at once. */
const GATHER_AFTER_MS = 10_000

type Key = [fileId: string, kind: number | typeof PART | typeof WHOLE, part?: number]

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
    const pages = await joinPages(records.map((record, i) => [keys[i] as Key, record]))
    if (!pages) throw new StorageError('damaged', name)
    const file = new StoredFile(db, name, id, pages, onFailure)
    file.gatherLater(keys as Key[])
    return file
  } catch (error) {
    db.close()
    throw error
  }
}

/** SQLite's header, on the first page, says how many pages of which size there have to be. */
async function joinPages(records: readonly [Key, unknown][]): Promise<Uint8Array[] | null> {
  const single = new Map<number, unknown>()
  const parts: Uint8Array[] = []
  let whole = new Uint8Array()
  for (const [[, kind, part = 0], record] of records) {
    if (typeof kind === 'number') single.set(kind, record)
    else if (record instanceof Uint8Array) parts[part] = record
    else if (record instanceof Blob) whole = new Uint8Array(await record.arrayBuffer())
  }

  const first = single.get(0) ?? parts[0] ?? whole
  if (!(first instanceof Uint8Array) || first.length < 100) return null
  const header = new DataView(first.buffer, first.byteOffset)
  const pageSize = header.getUint16(16)
  const pageCount = header.getUint32(28)
  const pageIn = (bytes: Uint8Array | undefined, number: number) => {
    const page = bytes?.subarray(number * pageSize, (number + 1) * pageSize)
    return page?.length ? page : undefined
  }
  const pageAt = (number: number) =>
    single.get(number) ??
    pageIn(parts[partOf(number)], number % PART_PAGES) ??
    pageIn(whole, number)
  const isPage = (page: unknown) => page instanceof Uint8Array && page.length === pageSize

  // A page past the end would have been deleted with the commit that cut it off.
  if (pageCount === 0 || [...single.keys()].some(number => number >= pageCount)) return null
  const pages: Uint8Array[] = []
  for (let number = 0; number < pageCount; number++) {
    const page = pageAt(number)
    if (!isPage(page)) return null
    pages.push(page as Uint8Array)
  }
  return pages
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

const partOf = (page: number) => Math.floor(page / PART_PAGES)

/**
 * Carries a file's commits to IndexedDB. A transaction there holds whole commits, and the next
 * one waits for it, so that what is stored is always the file as some commit left it.
 */
export class StoredFile {
  /** The numbers of the pages that IndexedDB doesn't have as they are now. */
  #unsaved = new Set<number>()
  #saving: Promise<void> | null = null
  #gathering: ReturnType<typeof setTimeout> | undefined
  #isClosed = false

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

  /** Its pages then belong to whoever opens the file next. */
  close() {
    this.#isClosed = true
    clearTimeout(this.#gathering)
  }

  /** Gathers the single ones among the stored pages when they have become many. */
  gatherLater(stored: readonly Key[]) {
    const single = stored.map(([, kind]) => kind).filter(kind => typeof kind === 'number')
    const hasWhole = stored.some(([, kind]) => kind === WHOLE)
    if (single.length <= MANY_PAGES && !hasWhole) return
    this.#gathering = setTimeout(() => {
      const gathering = hasWhole ? this.gatherAll() : this.#gather(new Set(single.map(partOf)))
      gathering.catch(error => console.warn('[Tavolin] 数据库的页没并起来：', error))
    }, GATHER_AFTER_MS)
  }

  /** After it, nothing is stored but the pages as they are now. */
  async gatherAll(): Promise<void> {
    await this.#gather(new Set([...this.pages.keys()].map(partOf)))
    // What the file has grown by since then lies in single pages.
    await this.#storeOnceSaved(pages => pages.delete([this.id, WHOLE]))
  }

  async #gather(parts: ReadonlySet<number>) {
    for (const part of parts) await this.#storePart(part)
  }

  #storePart(part: number) {
    const first = part * PART_PAGES
    return this.#storeOnceSaved(pages => {
      const content = this.pages.slice(first, first + PART_PAGES)
      const bytes = new Uint8Array(content.reduce((sum, page) => sum + page.length, 0))
      content.forEach((page, index) => {
        bytes.set(page, index * page.length)
      })
      pages.delete(IDBKeyRange.bound([this.id, first], [this.id, first + PART_PAGES], false, true))
      // No Blob: in a private window it may be lost when the page that made it is killed.
      pages.put(bytes, [this.id, PART, part])
    })
  }

  /**
   * Rearranges what is stored while that is the file as it is in memory. A commit made in the
   * meantime has its transaction behind this one.
   */
  async #storeOnceSaved(rearrange: (pages: IDBObjectStore) => void) {
    while (this.#saving) await this.#saving
    if (!this.db || this.#isClosed) throw new Error('the file is closed')
    await storeAll(this.db, ['pages'], store => {
      const pages = store('pages')
      rearrange(pages)
      pages.transaction.commit()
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
        const partCount = Math.ceil(this.pages.length / PART_PAGES)
        pages.delete(IDBKeyRange.bound([this.id, PART, partCount], [this.id, PART, []]))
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
