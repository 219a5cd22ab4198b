import { HEADING_MARK } from '../sources/chapters'

/** What a parser found in a file. */
export type BookText = {
  /** Empty if the file names no title; the same holds for `author`. */
  title: string
  author: string
  /** Language tag as written in the file, such as "en-US". */
  language: string | null
  /** Paragraphs separated by blank lines. Headings begin with `HEADING_MARK`. */
  text: string
}

/** Collects the paragraphs of a document while it is parsed. */
export function paragraphWriter() {
  const paragraphs: string[] = []
  let current = ''
  return {
    write(text: string) {
      current += text
    },
    end(isHeading: (text: string) => boolean = () => false) {
      const text = current
        .replace(/[^\S\n]+/g, ' ')
        .replace(/ ?\n\s*/g, '\n')
        .trim()
      current = ''
      if (text !== '') paragraphs.push(isHeading(text) ? HEADING_MARK + text : text)
    },
    text: () => paragraphs.join('\n\n'),
  }
}
