import { DAY_MS, isWithin } from '@/core/day'
import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import { readBookText, readChapters } from '../book-texts'
import { keepAnswer, readAnswer } from '../cache'
import type { Book } from '../items'
import { aozoraFileUrl, aozoraText } from '../sources/aozora'
import { type BookChapter, toChapters } from '../sources/chapters'
import { loadGaiji } from '../sources/gaiji'
import { gutenbergTextUrls, stripGutenberg } from '../sources/gutenberg'
import { BookError, type BookFailure, failureOf } from './failure'
import { fetchText } from './fetch-text'

export type LoadedText = {
  chapters: readonly BookChapter[]
  /** Why the text couldn't be saved for offline reading. */
  saveFailure?: BookFailure
}

/** Returns a book's whole text. Rejects with an error that `failureOf` understands. */
export async function bookText({ id, title, text }: Book): Promise<LoadedText> {
  if (!text || 'local' in text) {
    const chapters = await readBookText(id)
    if (!chapters) throw new BookError('missing')
    return { chapters }
  }
  const key = `text:${id}`
  const cached = await readAnswer(key)
  const known = cached && readCached(cached.text)
  if (cached && known?.cut === SPLIT_VERSION) {
    // Writes it again once a day, because the cache deletes the oldest files first.
    if (!isWithin(DAY_MS, cached.at, Date.now())) keepAnswer(key, cached.text).catch(() => {})
    return { chapters: known.chapters }
  }
  let chapters: BookChapter[]
  try {
    chapters = toChapters(await fetchBook(text), title)
    if (!chapters.some(({ paras }) => paras.length > 0)) throw new BookError('empty')
  } catch (error) {
    if (known) return { chapters: known.chapters }
    throw error
  }
  try {
    await keepAnswer(key, JSON.stringify({ cut: SPLIT_VERSION, chapters }))
    return { chapters }
  } catch (error) {
    return { chapters, saveFailure: failureOf(error) }
  }
}

/** Version of the rules that split texts into chapters. Raise it when the result changes. */
const SPLIT_VERSION = 2

type CachedText = { cut: number; chapters: BookChapter[] }

/** Texts saved under the first version have no number. */
function readCached(json: string): CachedText | null {
  const stored = parseJson(json)
  const { cut, chapters } = isRecord(stored) ? stored : { cut: 1, chapters: stored }
  const known = readChapters(chapters)
  return known && { cut: Number(cut), chapters: known }
}

const fetchBook = (source: { gutenberg: number } | { aozora: string }): Promise<string> =>
  'aozora' in source ? fetchAozora(source.aozora) : fetchGutenberg(source.gutenberg)

async function fetchAozora(cardUrl: string): Promise<string> {
  const fileUrl = aozoraFileUrl(await fetchText(cardUrl), cardUrl)
  if (!fileUrl) throw new BookError('empty')
  const [page] = await Promise.all([fetchText(fileUrl), loadGaiji()])
  return aozoraText(page)
}

async function fetchGutenberg(number: number): Promise<string> {
  const [url, otherUrl] = gutenbergTextUrls(number)
  const file = await fetchText(url).catch(error =>
    fetchText(otherUrl).catch(() => {
      throw error
    }),
  )
  // Some web pages, such as CAPTCHAs, come instead of the text.
  if (/^\s*<(?:!doctype|html)\b/i.test(file)) throw new BookError('empty')
  return stripGutenberg(file)
}
