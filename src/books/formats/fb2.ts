import { type BookText, paragraphWriter } from './book-text'
import { firstTexts, readXml } from './read-xml'

const LINES = new Set(['p', 'v', 'subtitle', 'text-author', 'td', 'th'])

export function parseFb2(xml: string): BookText {
  const [about = ''] = xml.split('</title-info>', 1)
  const info = firstTexts(about, ['book-title', 'first-name', 'last-name', 'lang'])
  return {
    title: info['book-title'],
    author: `${info['first-name']} ${info['last-name']}`.trim(),
    language: info.lang || null,
    text: textOfBody(xml),
  }
}

/** Returns the text of the first body. A second one contains the notes. */
function textOfBody(xml: string): string {
  const paragraphs = paragraphWriter()
  let place: 'before' | 'body' | 'title' | 'after' = 'before'
  readXml(xml, {
    open(name) {
      if (name === 'body' && place === 'before') place = 'body'
      if (name === 'title' && place === 'body') place = 'title'
    },
    text(text) {
      if (place === 'body' || place === 'title') paragraphs.write(text)
    },
    close(name) {
      if (name === 'body' && place === 'body') place = 'after'
      else if (name === 'title' && place === 'title') {
        paragraphs.end(() => true)
        place = 'body'
      } else if (LINES.has(name)) {
        if (place === 'title') paragraphs.write(' ')
        else paragraphs.end()
      }
    },
  })
  return paragraphs.text()
}
