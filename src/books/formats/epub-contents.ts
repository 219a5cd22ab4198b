import { withoutReadings } from '@/analysis/articles/inline-readings'
import { HEADING_MARK } from '../sources/chapters'
import { readXml, type XmlEvents } from './read-xml'

// Many books draw the names of their chapters, or print them like any other line. Then only the
// table of contents tells where a chapter begins.

/** Where a chapter begins: at its document's start, or at the element of that name. */
export type TocEntry = { title: string; anchor: string }

/** The entries of the table by the addresses of their documents. */
export type Contents = Map<string, TocEntry[]>

/** Reads the table of either version of EPUB: a navigation page or an NCX file. */
export function readContents(table: string): Contents {
  const found: Contents = new Map()
  let title = ''
  let address: string | undefined
  let isToc = false
  /** Titles of parts that lead nowhere themselves. */
  let above: string[] = []
  const take = () => {
    const name = title.replace(/\s+/g, ' ').trim()
    title = ''
    return name ? [name] : []
  }
  const add = (to = '') => {
    const [document = '', anchor = ''] = to.split('#')
    const titles = [...above, ...take()]
    above = []
    const entries = titles.map(title => ({ title, anchor }))
    if (titles.length > 0) found.set(document, [...(found.get(document) ?? []), ...entries])
  }
  const events: XmlEvents = {
    open(name, { href, src, 'epub:type': type }) {
      if (name === 'nav') isToc = type === 'toc'
      if (name === 'ol' && isToc) above.push(...take())
      if (/^(?:a|li|navlabel)$/.test(name)) title = ''
      if (name === 'a') address = href
      if (name === 'content') add(src)
    },
    text(text) {
      title += text
    },
    close(name) {
      if (name === 'a' && isToc) add(address)
      // That of the table itself.
      if (/^h\d$/.test(name)) title = ''
    },
  }
  // Other lists name the printed pages, or pictures.
  readXml(table, events, ['pagelist', 'navlist', 'rt', 'rp'])
  return found
}

/** A title as both the table and the page write it: "1. The Road" can be printed "1", "THE ROAD". */
function squeezed(text: string): string {
  const plain = withoutReadings(text).toLowerCase()
  return plain.replace(/[^\p{L}\p{M}\p{N}]/gu, '') || plain.replace(/\s/g, '')
}

/** How many lines from `at` on make up a title; 0 when something else stands there. */
function linesOf(title: string, lines: readonly string[], at: number): number {
  let read = ''
  for (let end = at; end < lines.length && title.startsWith(read); end++) {
    read += lines[end]
    if (read === title) return end - at + 1
  }
  return 0
}

/** The text of a document with the titles of its chapters marked. */
export function withTitles(
  document: string,
  entries: readonly TocEntry[],
  toText: (document: string) => string,
): string {
  const text = toText(document)
  const headingCount = text.split(HEADING_MARK).length - 1
  // With far fewer, it marks only the title of the book or of a part.
  if (text === '' || headingCount * 2 >= entries.length) return text
  const { marked, missing } = markTitles(text, entries)
  if (missing.length === 0) return marked
  // They are pictures, or in other words.
  return cutAtAnchors(document, entries)
    .map(part => {
      const { marked, missing } = markTitles(toText(part.document), part.entries)
      return [...missing.map(title => HEADING_MARK + title), marked].join('\n\n')
    })
    .join('\n\n')
}

function markTitles(text: string, entries: readonly TocEntry[]) {
  const paragraphs = text.split('\n\n')
  const lines = paragraphs.map(squeezed)
  const left = new Map(entries.map(({ title }) => [title, squeezed(title)]))
  const marked: string[] = []
  for (let at = 0; at < paragraphs.length; ) {
    const [found] = [...left].find(([, title]) => linesOf(title, lines, at) > 0) ?? []
    if (found === undefined) marked.push(paragraphs[at++]!)
    else {
      marked.push(HEADING_MARK + found)
      at += linesOf(left.get(found)!, lines, at)
      left.delete(found)
    }
  }
  return { marked: marked.join('\n\n'), missing: [...left.keys()] }
}

const NAMED = /<[^<>]*?\s(?:id|name)\s*=\s*["']([^"'<>]*)/gi

function cutAtAnchors(document: string, entries: readonly TocEntry[]) {
  const places = new Map<string, number>()
  for (const { 1: name = '', index } of document.matchAll(NAMED)) {
    if (!places.has(name)) places.set(name, index)
  }
  const placeOf = ({ anchor }: TocEntry) => places.get(anchor) ?? 0
  const starts = [...new Set([0, ...entries.map(placeOf)])].sort((a, b) => a - b)
  return starts.map((start, i) => ({
    document: document.slice(start, starts[i + 1]),
    entries: entries.filter(entry => placeOf(entry) === start),
  }))
}
