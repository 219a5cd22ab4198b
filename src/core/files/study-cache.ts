import { isRecord } from '@/core/is-record'
import { logReason } from '@/core/net/net-error'
import { files } from '@/platform/files'
import { sha256Hex } from './sha256'

// What is costly to work out again for an item (its analysis, its transcript) is kept as JSON
// files in one folder of the cache. Any of them may be gone at the next start.

const FOLDER = `${files.cacheDir}/study`
const KATA_EXTRA = 'kata-extra.json'

/** A file name for any key: readable at its beginning, and never that of another key. */
export const uniqueName = (key: string): string =>
  `${key.slice(0, 100).replace(/[^A-Za-z0-9._-]/g, '_')}_${sha256Hex(key).slice(0, 16)}`

/** A key for work done on these very texts of an item: the id, their number and their digest. */
export const linesKey = (id: string, texts: readonly string[]): string =>
  `${id}:${texts.length}:${sha256Hex(JSON.stringify(texts))}`

export const cacheNames = (): Set<string> => new Set(files.list(FOLDER))

/** The content of a cache file, or null when it can't be had. */
export async function readJson(name: string): Promise<unknown> {
  try {
    return JSON.parse((await files.readText(`${FOLDER}/${name}`)) ?? 'null')
  } catch {
    return null
  }
}

/** A failure is only logged: the work is then done again next time. */
export async function writeJson(name: string, value: unknown): Promise<void> {
  try {
    await files.write(`${FOLDER}/${name}`, JSON.stringify(value))
  } catch (error) {
    // The readable part of a name can hold the token of a private feed; the digest will do.
    const digest = name.slice(name.lastIndexOf('_') + 1)
    console.warn('[Tavolin] 学习缓存写不进去：', digest, logReason(error))
  }
}

/** English for katakana words that the built-in list lacks, as machine translation gave it. */
export async function readKataExtra(): Promise<Record<string, string> | null> {
  const words = await readJson(KATA_EXTRA)
  if (!isRecord(words)) return null
  return Object.fromEntries(
    Object.entries(words).filter(
      (entry): entry is [string, string] => typeof entry[1] === 'string',
    ),
  )
}

/** Replaces the whole list. */
export const writeKataExtra = (words: Record<string, string>): Promise<void> =>
  writeJson(KATA_EXTRA, words)
