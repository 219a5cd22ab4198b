import { HEADING_MARK } from '../sources/chapters'

/** What a file says of a book. */
export type BookText = {
  /** Empty when the file names none, as is the author. */
  title: string
  author: string
  /** The language tag as the file gives it, such as "en-US". */
  language: string | null
  /** Paragraphs with blank lines between them, headings marked. */
  text: string
}

/** Collects the paragraphs of a document that is read from its beginning to its end. */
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
