import { Readability } from '@mozilla/readability'
import { Parser } from 'htmlparser2'
import { parseHTML } from 'linkedom/worker'
import {
  IMAGES_KEPT,
  imageLine,
  isImageLine,
  PARAS_KEPT,
  paragraphLines,
  webImage,
} from '@/analysis/articles/article-text'
import { withoutReadings } from '@/analysis/articles/inline-readings'
import { SENTENCE_END } from '@/analysis/articles/junk-lines'
import { htmlToText, READINGS } from '@/feeds/parse/html-to-text'
import { keepRuby } from '@/feeds/parse/ruby'

/** A page with less text, counted without spaces, holds no article. */
const MIN_CHARS = 200
/** With less, there may be a longer text on the page. */
const LONG_CHARS = 1000
/** Smaller images are icons. */
const MIN_IMAGE_PX = 100

// On a page beyond these the search for its article would take minutes.
const MAX_ELEMENTS = 50_000
const MAX_DEPTH = 200
/** Of all elements together. */
const MAX_DEPTHS = 1_000_000

export type ExtractedArticle = {
  /** As the page shows it; empty for a page without a clear one. */
  title: string
  /** A paragraph each, with the readings that came with it, or an image line. */
  lines: string[]
}

/** The main text of a web page, or null when there is none. */
export function extractArticle(html: string, pageUrl: string): ExtractedArticle | null {
  const page = keepRuby(withBody(html))
  if (isTooBig(page)) return null
  const found = findArticle(page, pageUrl, MIN_CHARS, READING_TAGS)
  if (!found || proseLength(found) >= LONG_CHARS) return found
  // A notice or a teaser can pass for the article of a page whose real one stands in a box with an
  // odd name. The search is then told not to be content with so little.
  const longest = findArticle(page, pageUrl, LONG_CHARS, `${READING_TAGS}, ${AROUND}`)
  return longest && proseLength(longest) > 2 * proseLength(found) ? longest : found
}

/** What can be longer than an article and is never in it. */
const AROUND =
  'nav, footer, aside, #comments, .comments, .comment-list, #disqus_thread, #respond, ' +
  'body [class*="cookie"], body [id*="cookie"], body [class*="consent"], body [id*="consent"]'

const READING_TAGS = READINGS.join(', ')

function findArticle(html: string, pageUrl: string, charThreshold: number, leaveOut: string) {
  const { document } = parseHTML(html)
  if (!document.documentElement) return null
  for (const element of document.querySelectorAll(leaveOut)) element.remove()
  const headings = document.querySelectorAll('h1')
  const heading = headings.length === 1 ? headings[0]?.textContent : null

  const article = new Readability(document, {
    serializer: node => node as HTMLElement,
    // With less it looks again, more and more generously, and takes in what stands around.
    charThreshold,
  }).parse()
  if (!article?.content) return null
  for (const image of article.content.querySelectorAll('img')) {
    const paragraph = document.createElement('p')
    paragraph.textContent = imageLineOf(image, pageUrl)
    if (paragraph.textContent) image.replaceWith(paragraph)
    else image.remove()
  }
  const lines = htmlToText(article.content.innerHTML).split('\n')
  const text = withoutReadings(lines.filter(line => !isImageLine(line)).join(''))
  if (text.replace(/\s/g, '').length < MIN_CHARS) return null
  const title = heading?.replace(/\s+/g, ' ').trim() || article.title?.trim() || ''
  return { title: withoutReadings(title), lines }
}

/** How much of a text is sentences, and not headlines of other articles or labels. */
const proseLength = ({ lines }: ExtractedArticle): number =>
  lines.reduce((sum, line) => sum + (SENTENCE_END.test(line) ? line.length : 0), 0)

/** A page may leave out its outer tags, which the parser doesn't add. */
const withBody = (html: string) =>
  /<body[\s>]/i.test(html)
    ? html
    : `<html><head></head><body>${html.replace(/<\/?(?:html|head)\b[^<>]*>/gi, '')}</body></html>`

/** Looks only at the tags, since putting such a page together takes long already. */
function isTooBig(html: string): boolean {
  let elements = 0
  let depth = 0
  let depths = 0
  const parser = new Parser({
    onopentagname() {
      elements += 1
      depth += 1
      depths += depth
      if (elements > MAX_ELEMENTS || depth > MAX_DEPTH || depths > MAX_DEPTHS) throw new TooBig()
    },
    onclosetag() {
      depth -= 1
    },
  })
  try {
    parser.end(html)
    return false
  } catch (error) {
    if (error instanceof TooBig) return true
    throw error
  }
}

class TooBig extends Error {}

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
  const lines = page.lines.filter(line => withoutReadings(line) !== page.title)
  return [IMAGES_KEPT, PARAS_KEPT, ...paragraphLines(lines)].join('\n')
}
