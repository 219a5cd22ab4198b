import { isNumbered, isPart, MAX_HEADING, withoutPage } from './headings'

// Many books begin with a table of contents, in which the same headings stand as below.

type Section = { title: string; paras: string[] }

/** What stands before the first heading of a text, and then below each. */
export type Sections<S extends Section = Section> = { front: string[]; sections: S[] }

/** "12. The Road", before a book has begun. */
const ENTRY = /^\s*(?:\d+|[ivxlc]+)(?:[.:)]|\s{2})/i
const PICTURES = /^(?:list of )?illustrations\.?$/i
const LONG_PARAGRAPH = 400

const wordsOf = (line: string) =>
  withoutPage(line)
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '')

export const withoutContents = <S extends Section>(text: Sections<S>): Sections<S> =>
  withoutEntries(withoutLists(text))

/** Takes out tables that are paragraphs with an entry on each line. */
function withoutLists<S extends Section>({ front, sections }: Sections<S>): Sections<S> {
  const headings = new Set(sections.map(({ title }) => wordsOf(title)))
  const isListed = (line: string) => line.length <= 2 * MAX_HEADING && headings.has(wordsOf(line))
  let hasBegun = false
  let isAboutPictures = false
  const isText = (paragraph: string) => {
    if (isAboutPictures && !hasBegun) {
      isAboutPictures = false
      return false
    }
    isAboutPictures = PICTURES.test(paragraph)
    const lines = paragraph.split('\n')
    const areMost = (isSo: (line: string) => boolean) =>
      lines.filter(isSo).length > lines.length / 2
    if (lines.length > 1 && lines.slice(0, 3).some(isListed) && areMost(isListed)) return false
    if (!hasBegun && lines.length > 2 && areMost(line => ENTRY.test(line))) return false
    hasBegun ||= paragraph.length > LONG_PARAGRAPH
    return true
  }
  return {
    front: front.filter(isText),
    sections: sections.map(section => ({ ...section, paras: section.paras.filter(isText) })),
  }
}

/** Takes out a table whose entries look like headings with nothing below them. */
function withoutEntries<S extends Section>({ front, sections }: Sections<S>): Sections<S> {
  const headings = sections.map(({ title }) => wordsOf(title))
  const firstAt = new Map(headings.map((heading, at) => [heading, at] as const).reverse())
  /** Where the last text before each heading stands. */
  let lastText = -1
  const textBefore = sections.map(({ paras }, at) => {
    const before = lastText
    if (paras.length > 0) lastText = at
    return before
  })
  // Where the first of them comes again, the book itself begins.
  const begin = headings.findIndex((heading, at) => {
    const listed = firstAt.get(heading)!
    // The last entry can stand above a preface.
    return listed < at - 1 && textBefore[at - 1]! < listed
  })
  if (begin < 0) return { front, sections }
  const inBook = new Set(headings.slice(begin))
  const isEntry = (at: number) =>
    inBook.has(headings[at]!) ||
    // One that is written otherwise.
    (isNumbered(sections[at]!.title) && !isPart(sections[at]!.title))
  let end = begin
  while (!isEntry(end - 1)) end--
  return {
    front: [...front, ...sections.slice(0, end).flatMap(({ paras }) => paras)],
    sections: sections.slice(end),
  }
}
