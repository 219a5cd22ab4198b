// The app's own files. A path is a file URI below `documentsDir` (kept until the user deletes
// it) or `cacheDir` (may be emptied by the system), without a trailing slash. Names in it are as
// `encodeURIComponent` gives them.
//
// Look-ups are synchronous on both sides: the browser holds an index in memory, which `load`
// fills before the app starts. Bodies are read and written asynchronously.

export type FileInfo = {
  kind: 'file' | 'folder'
  /** Bytes of a file; 0 for a folder (see `folderBytes`). */
  size: number
  /** ms since the epoch; a folder's changes at least when something is put into it. */
  modifiedAt: number
}

export type TransferOptions = {
  headers?: Record<string, string>
  signal?: AbortSignal
}

export type DownloadOptions = TransferOptions & {
  onProgress?(receivedBytes: number, totalBytes: number | null): void
}

export type UploadReply = { status: number; body: string; headers: Record<string, string> }

export type Files = {
  documentsDir: string
  cacheDir: string

  /**
   * Resolves once the synchronous look-ups answer, and clears away what was half written when
   * the app last ended. Rejects with a `StorageError` where the browser stores nothing.
   */
  load(): Promise<void>

  info(path: string): FileInfo | null
  /** Names in a folder, sorted; empty for a missing one. */
  list(path: string): string[]
  /** Bytes of everything inside a folder, or null when it can't be told; a missing one has 0. */
  folderBytes(path: string): number | null
  /**
   * The text of a file that lies directly in `documentsDir`, or null when it is missing. Only
   * those few small files (settings, study flows) stay in memory in the browser.
   */
  readTextSync(path: string): string | null

  readText(path: string): Promise<string | null>
  /** At most `length` bytes from `offset`; the whole file without them. */
  readBytes(path: string, offset?: number, length?: number): Promise<Uint8Array>
  /** Replaces the whole file; a crash leaves the old or the new content. Makes missing folders. */
  write(path: string, content: string | Uint8Array): Promise<void>
  /** Adds to the end of a file, which is made when missing, as are its folders. */
  append(path: string, content: Uint8Array): Promise<void>
  /** Adds all of the file `from` to the end of `path` without holding it in memory whole. */
  appendFile(path: string, from: string): Promise<void>
  makeFolder(path: string): Promise<void>
  /** Moves a file or a folder and replaces what lies at the target. Makes missing folders. */
  move(from: string, to: string): Promise<void>
  /** Removes a file, or a folder with its contents. A missing path is no error. */
  remove(path: string): Promise<void>
  /** Free space on the device, or null when it can't be told. */
  freeBytes(): Promise<number | null>

  /**
   * Downloads into a file, replacing it. An HTTP error status rejects with a message that
   * holds "status NNN".
   */
  download(url: string, path: string, options?: DownloadOptions): Promise<void>
  /** Sends the file's bytes as the raw body of a POST. */
  upload(path: string, url: string, options?: TransferOptions): Promise<UploadReply>

  /** An address that media elements and images can load, until `release`. */
  openUrl(path: string): Promise<{ url: string; release(): void }>
}
