/**
 * A database file in memory, page by page. A page's bytes are replaced, never changed, so that
 * whoever holds them holds the page as it was.
 */
export class PagedFile {
  #changed = new Set<number>()

  constructor(
    private readonly pages: Uint8Array[],
    /** Told the numbers of the pages that were written or cut off since the last commit. */
    private readonly onCommit: (pages: readonly Uint8Array[], changed: ReadonlySet<number>) => void,
  ) {}

  get size() {
    return this.pages.length * (this.pages[0]?.length ?? 0)
  }

  /** SQLite reads whole pages, or a part of one. Past the end there is nothing to read. */
  read(offset: number, length: number): Uint8Array | null {
    const pageSize = this.pages[0]?.length ?? 1
    const start = offset % pageSize
    return this.pages[(offset - start) / pageSize]?.subarray(start, start + length) ?? null
  }

  /** SQLite writes nothing but whole pages. */
  write(offset: number, page: Uint8Array) {
    const number = offset / page.length
    // Pages that SQLite took and gave back within one transaction are never written.
    while (this.pages.length < number) this.#put(this.pages.length, new Uint8Array(page.length))
    this.#put(number, page)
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

  #put(number: number, page: Uint8Array) {
    this.pages[number] = page
    this.#changed.add(number)
  }
}
