import { unpackText } from './archive'
import type { BookText } from './book-text'
import { firstTexts } from './read-xml'

/** Reads an office document's metadata from the given entry, which may be missing. */
export function documentInfo(bytes: Uint8Array, entry: string): Omit<BookText, 'text'> {
  let xml = ''
  try {
    xml = unpackText(bytes, entry)
  } catch {
    // The document is readable without metadata.
  }
  const names = ['title', 'creator', 'initial-creator', 'language'] as const
  const info = firstTexts(xml, names)
  return {
    title: info.title,
    author: info.creator || info['initial-creator'],
    language: info.language || null,
  }
}
