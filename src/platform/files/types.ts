// The app's own files. A path is a file URI inside `documentsDir` (kept until the user deletes it)
// or `cacheDir` (the system may empty it), without a trailing slash. Names are escaped as by
// `encodeURIComponent`.
//
// Look-ups are synchronous: in a browser they use an index in memory, which `load` fills before the
// app starts. Contents are read and written asynchronously.

export type FileInfo = {
  kind: 'file' | 'folder'
  /** Size in bytes; 0 for a folder (see `folderBytes`). */
  size: number
  /** In ms since the epoch. A folder's time changes at least when something is put into it. */
  modifiedAt: number
}

export type TransferOptions = {
  headers?: Record<string, string>
  signal?: AbortSignal
}

export type DownloadOptions = TransferOptions & {
  onProgress?(receivedBytes: number, totalBytes: number | null): void
}

export type UploadResponse = { status: number; body: string; headers: Record<string, string> }

export type Files = {
  documentsDir: string
  cacheDir: string

  /**
   * Must finish before the synchronous look-ups. Also deletes what was half-written when the app
   * last ended. Rejects with a `StorageError` if the browser has no storage.
   */
  load(): Promise<void>

  info(path: string): FileInfo | null
  /** Returns the names in a folder, sorted. Empty if the folder is missing. */
  list(path: string): string[]
  /** Returns the size of everything inside a folder (0 if it is missing), or null if unknown. */
  folderBytes(path: string): number | null
  /**
   * Returns the text of a file directly in `documentsDir`, or null if it is missing. Browsers keep
   * only these few small files (settings, study flows) in memory.
   */
  readTextSync(path: string): string | null

  readText(path: string): Promise<string | null>
  /** Reads up to `length` bytes from `offset`, or the whole file. */
  readBytes(path: string, offset?: number, length?: number): Promise<Uint8Array>
  /**
   * Replaces the whole file. A crash leaves either the old or the new content. Creates missing
   * folders.
   */
  write(path: string, content: string | Uint8Array): Promise<void>
  /** Appends to a file. Creates the file and its folders if they are missing. */
  append(path: string, content: Uint8Array): Promise<void>
  /** Appends the whole file `from` to `path`, without having it all in memory. */
  appendFile(path: string, from: string): Promise<void>
  makeFolder(path: string): Promise<void>
  /** Moves a file or folder, replacing the target. Creates missing folders. */
  move(from: string, to: string): Promise<void>
  /** Removes a file, or a folder with its contents. Does nothing if the path is missing. */
  remove(path: string): Promise<void>
  /** Resolves to the free space on the device, or null if unknown. */
  freeBytes(): Promise<number | null>

  /**
   * Downloads into a file, replacing it. Rejects on an HTTP error, with "status NNN" in the
   * message.
   */
  download(url: string, path: string, options?: DownloadOptions): Promise<void>
  /** Sends the file as the raw body of a POST request. */
  upload(path: string, url: string, options?: TransferOptions): Promise<UploadResponse>

  /** Returns a URL that media elements and images can load until `release` is called. */
  openUrl(path: string): Promise<{ url: string; release(): void }>
}
