import { withoutReadings } from '@/analysis/articles/inline-readings'
import { HEADING_MARK } from '../sources/chapters'
import { readXml, type XmlEvents } from './read-xml'

// Many books draw the names of their chapters, or print them like any other line. Then only the
// table of contents tells where a chapter begins.

/** An address in the table, without what it names within its document, and the titles there. */
export type Contents = Map<string, string[]>

/** Reads the table of either version of EPUB: a navigation page or an NCX file. */
export function readContents(table: string): Contents {
  const found: Contents = new Map()
  let title = ''
  let address: string | undefined
  let isToc = false
  const add = (to = '') => {
    const [document = ''] = to.split('#')
    const name = title.replace(/\s+/g, ' ').trim()
    if (name) found.set(document, [...(found.get(document) ?? []), name])
  }
  const events: XmlEvents = {
    open(name, { href, src, 'epub:type': type }) {
      if (name === 'nav') isToc = type === 'toc'
      if (name === 'a' || name === 'navlabel') title = ''
      if (name === 'a') address = href
      if (name === 'content') add(src)
    },
    text(text) {
      title += text
    },
    close(name) {
      if (name === 'a' && isToc) add(address)
    },
  }
  // Other lists name the printed pages, or pictures.
  readXml(table, events, ['pagelist', 'navlist'])
  return found
}

const squeezed = (text: string) => withoutReadings(text).replace(/\s/g, '')

/** How many lines from `at` on make up a title; 0 when something else stands there. */
function linesOf(title: string, lines: readonly string[], at: number): number {
  let read = ''
  for (let end = at; end < lines.length && title.startsWith(read); end++) {
    read += lines[end]
    if (read === title) return end - at + 1
  }
  return 0
}

/** Marks the titles in a document's text, and adds the first if it isn't there. */
export function withTitles(text: string, titles: readonly string[]): string {
  if (titles.length === 0 || text.includes(HEADING_MARK)) return text
  const paragraphs = text.split('\n\n')
  const lines = paragraphs.map(squeezed)
  const left = new Map(titles.map(title => [title, squeezed(title)]))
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
  if (left.has(titles[0]!)) marked.unshift(HEADING_MARK + titles[0])
  return marked.join('\n\n')
}
