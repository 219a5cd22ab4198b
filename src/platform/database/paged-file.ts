import { Page } from './page'

/**
 * A database file in memory, page by page. Pages are replaced, never changed, so that whoever
 * holds one holds it as it was.
 */
export class PagedFile {
  #changed = new Set<number>()

  constructor(
    private readonly pages: Page[],
    /** Told the numbers of the pages that were written or cut off since the last commit. */
    private readonly onCommit: (pages: readonly Page[], changed: ReadonlySet<number>) => void,
  ) {}

  get size() {
    return this.pages.length * (this.pages[0]?.size ?? 0)
  }

  /** SQLite reads whole pages, or a part of one. Past the end there is nothing to read. */
  read(offset: number, length: number): Uint8Array | null {
    const pageSize = this.pages[0]?.size ?? 1
    const start = offset % pageSize
    return this.pages[(offset - start) / pageSize]?.bytes.subarray(start, start + length) ?? null
  }

  /** SQLite writes nothing but whole pages. */
  write(offset: number, bytes: Uint8Array) {
    const number = offset / bytes.length
    // Pages that SQLite took and gave back within one transaction are never written.
    while (this.pages.length < number) this.#put(this.pages.length, new Uint8Array(bytes.length))
    this.#put(number, bytes)
  }

  truncate(size: number) {
    while (this.size > size) {
      this.pages.pop()
      this.#changed.add(this.pages.length)
    }
  }

  commit() {
    if (this.#changed.size === 0) return
    this.onCommit(this.pages, this.#changed)
    this.#changed = new Set()
  }

  #put(number: number, bytes: Uint8Array) {
    this.pages[number] = new Page(bytes.length, bytes)
    this.#changed.add(number)
  }
}
