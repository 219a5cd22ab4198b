import { inTime } from '@/platform/in-time'
import { answer, openIndexedDb, storeAll } from '@/platform/indexed-db'
import { isPageLeft, whenInUse } from '@/platform/page-in-use'
import { queue } from '@/platform/queue'
import { StorageError } from '@/platform/storage-errors'

// How the browser keeps files: an entry for each file and folder under its path, and each
// file's body as Blobs under [body, number]. Blobs lie on the disk, so that a body is never in
// memory whole. Where the browser refuses them, their bytes are stored.

export type FolderEntry = { kind: 'folder'; path: string; modifiedAt: number }
export type FileEntry = {
  kind: 'file'
  path: string
  modifiedAt: number
  body: string
  /** Bytes of each chunk, in order. */
  chunks: readonly number[]
}
export type Entry = FolderEntry | FileEntry

export type Change = {
  /** Paths that are no more, unless they are among `put`. */
  drop?: readonly string[]
  put?: readonly Entry[]
  /** Bodies that no entry needs any longer. */
  free?: readonly string[]
  /** Chunks of a body, from number `first`. */
  add?: { body: string; first: number; blobs: readonly Blob[] }
}

/** What is stored of a body under one key. */
type Chunk = Blob | ArrayBuffer

/** How much of an incoming body is in memory at a time. */
const CHUNK_BYTES = 4 * 1024 * 1024

export class FileStore {
  /** Tried at once, so that the first change needn't wait for it. */
  readonly #takesBlobs = takesBlobs()
  #inTurn = queue()
  readonly #reads = new Map<IDBTransaction, Promise<void>>()

  private constructor(private readonly db: IDBDatabase) {
    // WebKit would go on reading for a page that is gone, and let the next one write nothing.
    globalThis.addEventListener?.('pagehide', () => {
      for (const transaction of this.#reads.keys()) {
        try {
          transaction.abort()
        } catch {
          // It has just come to its end.
        }
      }
    })
  }

  /** `onLost` is called when the browser closes the store, as it does to clear the site's data. */
  static async open(onLost: () => void): Promise<FileStore> {
    const db = await openIndexedDb('files', { entries: { keyPath: 'path' }, chunks: {} })
    db.onclose = onLost
    return new FileStore(db)
  }

  close() {
    this.db.close()
  }

  async readEntries(): Promise<Entry[]> {
    return this.#reading(store => answer(store('entries').getAll()))
  }

  async readBodies(): Promise<Set<string>> {
    const keys = await this.#reading(store => answer(store('chunks').getAllKeys()))
    return new Set((keys as [string, number][]).map(([body]) => body))
  }

  /** The change is stored whole or not at all. */
  apply(change: Change): Promise<void> {
    return this.#inTurn(async () => {
      const added = change.add && (await this.#storable(change.add.blobs))
      // WebKit locks the store for good when a change is complete before it could begin.
      while (this.#reads.size > 0) await Promise.all(this.#reads.values())
      await this.#store(change, added)
    })
  }

  #store({ drop = [], put = [], free = [], add }: Change, added?: readonly Chunk[]): Promise<void> {
    return storeAll(this.db, ['entries', 'chunks'], store => {
      const entries = store('entries')
      const chunks = store('chunks')
      for (const path of drop) entries.delete(path)
      for (const entry of put) entries.put(entry)
      for (const body of free) chunks.delete(IDBKeyRange.bound([body], [body, []]))
      added?.forEach((chunk, index) => {
        chunks.put(chunk, [add!.body, add!.first + index])
      })
    })
  }

  /** Reads anew what was ended because the page was left, should the user come back to it. */
  async #reading<T>(read: (store: (name: string) => IDBObjectStore) => Promise<T>): Promise<T> {
    if (isPageLeft()) await whenInUse()
    const transaction = this.db.transaction(['entries', 'chunks'])
    const end = new Promise<void>(resolve => {
      transaction.oncomplete = transaction.onabort = () => {
        this.#reads.delete(transaction)
        resolve()
      }
    })
    this.#reads.set(transaction, end)
    try {
      return await read(name => transaction.objectStore(name))
    } catch (error) {
      if (!isPageLeft()) throw error
      return this.#reading(read)
    }
  }

  async #storable(blobs: readonly Blob[]): Promise<Chunk[]> {
    await Promise.all(blobs.map(checkFits))
    if (await this.#takesBlobs) return [...blobs]
    return Promise.all(blobs.map(blob => blob.arrayBuffer()))
  }

  /** Stores a body as it comes in, for an entry to follow. Gives the bytes of its chunks. */
  async addStream(
    body: string,
    stream: ReadableStream<Uint8Array>,
    onReceived: (bytes: number) => void,
  ): Promise<number[]> {
    const chunks: number[] = []
    let received = 0
    let waiting: BlobPart[] = []
    let waitingBytes = 0
    const storeWaiting = async () => {
      await this.apply({ add: { body, first: chunks.length, blobs: [new Blob(waiting)] } })
      chunks.push(waitingBytes)
      waiting = []
      waitingBytes = 0
    }
    const target = new WritableStream<Uint8Array>({
      async write(part) {
        waiting.push(part as BlobPart)
        waitingBytes += part.length
        received += part.length
        onReceived(received)
        if (waitingBytes >= CHUNK_BYTES) await storeWaiting()
      },
      close: storeWaiting,
    })
    await stream.pipeTo(target)
    return chunks
  }

  /**
   * The bytes of a file from `offset` up to `end`, not yet read from the disk; null when there
   * is no such file. Entry and chunks come from one transaction, so that a change under way
   * gives the old or the new content.
   */
  read(path: string, offset = 0, end = Number.POSITIVE_INFINITY): Promise<Blob | null> {
    return this.#reading(store => readRange(store, path, offset, end))
  }
}

async function readRange(
  store: (name: string) => IDBObjectStore,
  path: string,
  offset: number,
  end: number,
): Promise<Blob | null> {
  const file = await answer<Entry | undefined>(store('entries').get(path))
  if (file?.kind !== 'file') return null
  const wanted = chunksBetween(file.chunks, offset, end)
  const chunks = await Promise.all(
    wanted.numbers.map(number =>
      answer<Chunk | undefined>(store('chunks').get([file.body, number])),
    ),
  )
  const isWhole = (found: readonly (Chunk | undefined)[]): found is Chunk[] =>
    !found.includes(undefined)
  if (!isWhole(chunks)) throw new StorageError('damaged', path)
  const blob = new Blob(chunks)
  // WebKit takes an end at infinity for 0.
  return blob.slice(offset - wanted.begin, Math.min(blob.size, end - wanted.begin))
}

/** Of a single byte, which only a browser that will never answer takes longer for. */
const TRIAL_MS = 3000

/**
 * Private windows of Safari refuse Blobs, without a word when the transaction holds anything else. At
 * times they lock the store for good, so this one is tried in another.
 */
const takesBlobs = (): Promise<boolean> =>
  inTime(storeBlob(), TRIAL_MS, new Error('the browser does not answer')).catch(() => false)

async function storeBlob(): Promise<boolean> {
  const db = await openIndexedDb('blob-trial', { blobs: {} })
  const transaction = db.transaction('blobs', 'readwrite')
  const end = new Promise(resolve => {
    transaction.oncomplete = transaction.onabort = resolve
  })
  const isKept = answer(transaction.objectStore('blobs').put(new Blob(['x']), 0)).then(
    () => true,
    () => false,
  )
  await end
  db.close()
  return isKept
}

/**
 * A private window keeps Blobs in memory. One that no longer fits there is made and stored without
 * a word, and only can't be read.
 */
async function checkFits(blob: Blob): Promise<void> {
  try {
    await blob.slice(0, 1).arrayBuffer()
  } catch (error) {
    throw new StorageError('diskFull', error)
  }
}

/** The chunks that hold bytes of a range, and the place in the file at which they begin. */
function chunksBetween(chunks: readonly number[], offset: number, end: number) {
  const numbers: number[] = []
  let begin = offset
  let position = 0
  chunks.forEach((bytes, number) => {
    if (position < end && position + bytes > offset) {
      if (numbers.length === 0) begin = position
      numbers.push(number)
    }
    position += bytes
  })
  return { numbers, begin }
}
