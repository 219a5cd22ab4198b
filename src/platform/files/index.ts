import { Directory, type DownloadTask, File, FileMode, Paths } from 'expo-file-system'
import { deleteAsync, moveAsync } from 'expo-file-system/legacy'
import { sleep } from '../sleep'
import { checkMove, parentOf } from './paths'
import type { Files } from './types'

const withoutSlash = (uri: string) => uri.replace(/\/$/, '')

const documentsDir = withoutSlash(Paths.document.uri)
const cacheDir = withoutSlash(Paths.cache.uri)

const COPY_BYTES = 2 * 1024 * 1024

function makeFolder(path: string) {
  new Directory(path).create({ intermediates: true, idempotent: true })
}

const remove = (path: string) => deleteAsync(path, { idempotent: true })

/**
 * Renames with the system's own call, which replaces a file atomically. `File.move` deletes it
 * first.
 */
function rename(from: string, to: string): Promise<void> {
  makeFolder(parentOf(to))
  return moveAsync({ from, to })
}

const unfinishedDir = `${cacheDir}/unfinished`
let unfinishedCount = 0

/** Writes to a temporary file first, so that a crash or an error leaves the old one in place. */
async function replace(path: string, make: (unfinished: string) => unknown) {
  const unfinished = `${unfinishedDir}/${unfinishedCount++}`
  makeFolder(unfinishedDir)
  try {
    await make(unfinished)
    await rename(unfinished, path)
  } catch (error) {
    await remove(unfinished)
    throw error
  }
}

/**
 * Writes through a file handle, which, unlike `File.write`, fails if the disk takes only a part.
 */
function writeBytes(path: string, mode: FileMode, bytes: Uint8Array) {
  const handle = new File(path).open(mode)
  try {
    handle.writeBytes(bytes)
  } finally {
    handle.close()
  }
}

function readBytes(path: string, offset: number, length: number): Uint8Array {
  const handle = new File(path).open(FileMode.ReadOnly)
  try {
    handle.offset = offset
    return handle.readBytes(length)
  } finally {
    handle.close()
  }
}

function append(path: string, content: Uint8Array) {
  makeFolder(parentOf(path))
  writeBytes(path, FileMode.Append, content)
}

/**
 * Escapes spaces, "|" and the like, which many feeds have in their URLs. expo-file-system refuses
 * them.
 */
const escapeUrl = (url: string) => encodeURI(url).replace(/%25(?=[\da-f]{2})/gi, '%')

/** Handles `signal` here, because the promise of a cancelled task may never settle. */
function finish(task: DownloadTask, signal?: AbortSignal): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const stop = () => {
      task.cancel()
      reject(Object.assign(new Error('the download was stopped'), { name: 'AbortError' }))
    }
    if (signal?.aborted) return stop()
    signal?.addEventListener('abort', stop)
    task
      .downloadAsync()
      .then(resolve, error => reject(withStatus(error)))
      .finally(() => signal?.removeEventListener('abort', stop))
  })
}

/** Extracts the HTTP status, which expo-file-system reports only in its message. */
function withStatus(error: unknown): unknown {
  const status = /: HTTP (\d{3})/.exec(String(error))?.[1]
  return status ? new Error(`the server answered with status ${status}`) : error
}

export const files: Files = {
  documentsDir,
  cacheDir,

  load: () => remove(unfinishedDir),

  info(path) {
    const { exists, isDirectory } = Paths.info(path)
    if (!exists) return null
    if (isDirectory) {
      const { modificationTime } = new Directory(path).info()
      return { kind: 'folder', size: 0, modifiedAt: modificationTime ?? 0 }
    }
    const { size, modificationTime } = new File(path).info()
    return { kind: 'file', size: size ?? 0, modifiedAt: modificationTime ?? 0 }
  },
  list(path) {
    const folder = new Directory(path)
    if (!folder.exists) return []
    // `list` would create a native object for each entry. Android escapes fewer characters than the
    // app.
    return folder
      .listAsRecords()
      .map(({ uri }) => withoutSlash(uri))
      .map(uri => encodeURIComponent(decodeURIComponent(uri.slice(uri.lastIndexOf('/') + 1))))
      .sort()
  },
  folderBytes(path) {
    const folder = new Directory(path)
    return folder.exists ? folder.size : 0
  },
  readTextSync(path) {
    const file = new File(path)
    return file.exists ? file.textSync() : null
  },

  async readText(path) {
    const file = new File(path)
    return file.exists ? file.text() : null
  },
  readBytes: async (path, offset = 0, length = Number.MAX_SAFE_INTEGER) =>
    readBytes(path, offset, length),
  write: (path, content) =>
    replace(path, unfinished => {
      const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content
      writeBytes(unfinished, FileMode.Truncate, bytes)
    }),
  append: async (path, content) => append(path, content),
  async appendFile(path, from) {
    for (let offset = 0; ; offset += COPY_BYTES) {
      const part = readBytes(from, offset, COPY_BYTES)
      append(path, part)
      if (part.length < COPY_BYTES) return
      // Reading and writing block the JavaScript thread, so let the screen update in between.
      await sleep()
    }
  },
  makeFolder: async path => makeFolder(path),
  async move(from, to) {
    checkMove(from, to)
    const source = Paths.info(from)
    if (!source.exists) throw new Error(`no such file: ${from}`)
    if (from === to) return
    // The system can replace a file, but not a folder with something in it.
    if (source.isDirectory || Paths.info(to).isDirectory) await remove(to)
    await rename(from, to)
  },
  remove,
  freeBytes: async () => Paths.availableDiskSpace,

  download: (url, path, { headers, signal, onProgress } = {}) =>
    replace(path, unfinished => {
      const task = File.createDownloadTask(escapeUrl(url), new File(unfinished), {
        headers,
        onProgress: ({ bytesWritten, totalBytes }) =>
          onProgress?.(bytesWritten, totalBytes < 0 ? null : totalBytes),
      })
      return finish(task, signal)
    }),
  upload: (path, url, options) =>
    new File(path).upload(url, { ...options, sessionType: 'foreground' }),

  openUrl: async path => ({ url: path, release() {} }),
}
