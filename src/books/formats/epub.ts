import { textOf, unpack } from './archive'
import { BookFileFailure } from './book-file-failure'
import type { BookText } from './book-text'
import { type Contents, readContents, type TocEntry, withTitles } from './epub-contents'
import { htmlToBookText } from './html'
import { firstTexts, readXml } from './read-xml'

export function parseEpub(bytes: Uint8Array): BookText {
  const entries = unpack(bytes)
  if (isProtected(textOf(entries, 'META-INF/encryption.xml') ?? '')) {
    throw new BookFileFailure('drm')
  }
  const path = packagePath(textOf(entries, 'META-INF/container.xml') ?? '')
  const book = path === undefined ? null : textOf(entries, path)
  if (path === undefined || book === null) throw new BookFileFailure('broken')

  const { title, creator, language } = firstTexts(book, ['title', 'creator', 'language'])
  const contents = contentsOf(entries, book, path)
  /** Titles of preceding pages that contain only a picture. */
  let above: readonly TocEntry[] = []
  const texts = documentsOf(book, path).map(name => {
    const document = textOf(entries, name) ?? ''
    const titles = contents.get(name) ?? above
    const text = withTitles(document, titles, htmlToBookText)
    above = text ? [] : titles
    return text
  })
  return {
    title,
    author: creator,
    language: language || null,
    text: texts.filter(Boolean).join('\n\n'),
  }
}

/** Whether the book has DRM. Encrypted fonts alone don't count: DRM-free books have them too. */
function isProtected(encryption: string): boolean {
  let found = false
  readXml(encryption, {
    open(name, { URI = '' }) {
      if (name === 'cipherreference' && !/\.(?:otf|ttf|woff2?)$/i.test(URI)) found = true
    },
  })
  return found
}

function packagePath(container: string): string | undefined {
  let path: string | undefined
  readXml(container, {
    open(name, attributes) {
      if (name === 'rootfile') path ??= attributes['full-path']
    },
  })
  return path
}

/** Returns the titles from the table of contents by the entry that each links to. */
function contentsOf(entries: ReadonlyMap<string, Uint8Array>, book: string, path: string) {
  const tables: string[] = []
  readXml(book, {
    open(name, { href, properties = '', 'media-type': type }) {
      if (name !== 'item' || href === undefined) return
      if (properties.split(/\s+/).includes('nav')) tables.unshift(entryName(path, href))
      if (type === 'application/x-dtbncx+xml') tables.push(entryName(path, href))
    },
  })
  const contents: Contents = new Map()
  for (const table of tables) {
    if (contents.size > 0) break
    for (const [address, titles] of readContents(textOf(entries, table) ?? '')) {
      const name = entryName(table, address)
      if (name !== table) contents.set(name, titles)
    }
  }
  return contents
}

/** Returns the entry names of the book's documents in reading order. */
function documentsOf(book: string, bookPath: string): string[] {
  const documents = new Map<string, string>()
  const order: string[] = []
  readXml(book, {
    open(name, { id, href, idref, 'media-type': type = '' }) {
      if (name === 'item' && id !== undefined && href !== undefined) {
        if (/html|xml/i.test(type)) documents.set(id, entryName(bookPath, href))
        else documents.delete(id)
      }
      if (name === 'itemref' && idref !== undefined) order.push(idref)
    },
  })
  // A book can list a document several times.
  return [...new Set(order.flatMap(id => documents.get(id) ?? []))]
}

/** Resolves a link in the file `from` to an entry name. */
function entryName(from: string, href: string): string {
  const path: string[] = []
  const [address = ''] = href.split('#')
  for (const part of [...from.split('/').slice(0, -1), ...decodePath(address).split('/')]) {
    if (part === '..') path.pop()
    else if (part !== '' && part !== '.') path.push(part)
  }
  return path.join('/')
}

function decodePath(address: string): string {
  try {
    return decodeURIComponent(address)
  } catch {
    // A "%" that wasn't encoded itself.
    return address
  }
}
