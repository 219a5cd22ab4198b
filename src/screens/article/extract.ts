import { Readability } from '@mozilla/readability'
import { parseHTML } from 'linkedom/worker'
import { htmlToText } from '@/feeds/parse/html-to-text'
import {
  IMAGES_KEPT,
  imageLine,
  isImageLine,
  PARAS_KEPT,
  paragraphLines,
  webImage,
} from './article-text'

/** A page with less text, counted without spaces, holds no article. */
const MIN_CHARS = 200
/** Smaller images are icons. */
const MIN_IMAGE_PX = 100

// On a page beyond these the search for its article would take minutes.
const MAX_ELEMENTS = 50_000
const MAX_DEPTH = 200

export type ExtractedArticle = {
  /** As the page shows it; empty for a page without a clear one. */
  title: string
  /** A paragraph each, or an image line. */
  lines: string[]
}

/** The main text of a web page, or null when there is none. */
export function extractArticle(html: string, pageUrl: string): ExtractedArticle | null {
  const { document } = parseHTML(withBody(html))
  if (!document.documentElement || isTooBig(document.documentElement)) return null
  // The readings of Japanese words would stand between the words.
  for (const reading of document.querySelectorAll('rt, rp')) reading.remove()
  const headings = document.querySelectorAll('h1')
  const heading = headings.length === 1 ? headings[0]?.textContent : null

  const article = new Readability(document, {
    serializer: node => node as HTMLElement,
    // With less it looks again, more and more generously, and takes in what stands around.
    charThreshold: MIN_CHARS,
  }).parse()
  if (!article?.content) return null
  for (const image of article.content.querySelectorAll('img')) {
    const paragraph = document.createElement('p')
    paragraph.textContent = imageLineOf(image, pageUrl)
    if (paragraph.textContent) image.replaceWith(paragraph)
    else image.remove()
  }
  const lines = htmlToText(article.content.innerHTML).split('\n')
  const text = lines.filter(line => !isImageLine(line)).join('')
  if (text.replace(/\s/g, '').length < MIN_CHARS) return null
  const title = heading?.replace(/\s+/g, ' ').trim() || article.title?.trim() || ''
  return { title, lines }
}

/** A page may leave out its outer tags, which the parser doesn't add. */
const withBody = (html: string) =>
  /<body[\s>]/i.test(html)
    ? html
    : `<html><head></head><body>${html.replace(/<\/?(?:html|head)\b[^<>]*>/gi, '')}</body></html>`

function isTooBig(root: Element): boolean {
  let count = 0
  let depth = 0
  let element = root
  for (;;) {
    count += 1
    if (count > MAX_ELEMENTS || depth > MAX_DEPTH) return true
    if (element.firstElementChild) {
      element = element.firstElementChild
      depth += 1
      continue
    }
    while (!element.nextElementSibling) {
      if (element === root || !element.parentElement) return false
      element = element.parentElement
      depth -= 1
    }
    element = element.nextElementSibling
  }
}

function imageLineOf({ attributes }: HTMLImageElement, pageUrl: string): string | null {
  // The parser leaves the names as they are written.
  const values = new Map([...attributes].map(({ name, value }) => [name.toLowerCase(), value]))
  // Where an image is loaded late, `src` holds a placeholder.
  const address = values.get('data-src') ?? values.get('data-original') ?? values.get('src')
  const isIcon = ['width', 'height'].some(side => {
    const px = Number(values.get(side))
    return px > 0 && px < MIN_IMAGE_PX
  })
  const src = isIcon ? null : webImage(address, pageUrl)
  return src && imageLine(src, values.get('alt'))
}

/** The text of a web page as it is stored, or null when it holds no article. */
export function pageArticle(html: string, pageUrl: string): string | null {
  const page = extractArticle(html, pageUrl)
  if (!page) return null
  const lines = page.lines.filter(line => line !== page.title)
  return [IMAGES_KEPT, PARAS_KEPT, ...paragraphLines(lines)].join('\n')
}
