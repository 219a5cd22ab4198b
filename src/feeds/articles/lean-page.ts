import { Parser } from 'htmlparser2'
import { READINGS } from '@/core/html-to-text'

// A page is mostly what its article isn't looked for in: scripts, drawings, and attributes for them.
// Without those it is put together in a fraction of the time.

// On a page beyond these the search for its article would take minutes.
const MAX_ELEMENTS = 50_000
const MAX_DEPTH = 200
/** Of all elements together. */
const MAX_DEPTHS = 1_000_000

/** The readings of words would stand between them. Those that are wanted are in the text by now. */
const LEFT_OUT = new Set([...READINGS, 'style', 'svg', 'canvas', 'template', 'link'])
/** Their attributes can say where a picture is, or what is played. */
const MEDIA = new Set('img picture source figure video iframe embed object meta'.split(' '))
/** What tells an article from what stands around it. */
const TELLING = new Set(
  'class id role rel itemprop aria-modal dir lang rowspan colspan summary'.split(' '),
)
const NO_END = new Set(
  'area base br col embed hr img input link meta param source track wbr'.split(' '),
)
const INVISIBLE = /(?:^|;)\s*(?:display\s*:\s*none|visibility\s*:\s*hidden)/i

/** Parsers make a piece of text of its own for each reference such as "&lt;". So others stand in. */
const STAND_INS = { '<': '\uFDD0', '>': '\uFDD1', '&': '\uFDD2', '\u00A0': ' ' }
const withStandIns = (text: string) =>
  text.replace(/[<>&\u00A0]/g, sign => STAND_INS[sign as keyof typeof STAND_INS])

/** Text from a lean page as it was written. */
export const asWritten = (text: string): string =>
  text.replace(/[\uFDD0-\uFDD2]/g, sign => '<>&'.charAt(sign.charCodeAt(0) - 0xfdd0))

/** The page with no more than the search for its article needs; null for one that is too big. */
export function leanPage(html: string): string | null {
  let lean = ''
  let elements = 0
  let depth = 0
  let depths = 0
  let leftOutFrom = Number.POSITIVE_INFINITY
  let isScript = false
  const parser = new Parser({
    onopentag(name, attributes) {
      depth += 1
      depths += depth
      isScript = name === 'script'
      const isCode = isScript && attributes.type !== 'application/ld+json'
      if (LEFT_OUT.has(name) || isCode || isInvisible(name, attributes))
        leftOutFrom = Math.min(leftOutFrom, depth)
      if (depth < leftOutFrom) {
        elements += 1
        lean += `<${name}${tellingAttributes(name, attributes)}${NO_END.has(name) ? '/' : ''}>`
      }
      if (elements > MAX_ELEMENTS || depth > MAX_DEPTH || depths > MAX_DEPTHS) throw new TooBig()
    },
    ontext(text) {
      if (depth < leftOutFrom) lean += isScript ? text : withStandIns(text)
    },
    onclosetag(name) {
      isScript = false
      if (depth < leftOutFrom && !NO_END.has(name)) lean += `</${name}>`
      if (depth === leftOutFrom) leftOutFrom = Number.POSITIVE_INFINITY
      depth -= 1
    },
  })
  try {
    parser.end(html)
    return withCreditsApart(lean)
  } catch (error) {
    if (error instanceof TooBig) return null
    throw error
  }
}

class TooBig extends Error {}

type Attributes = Readonly<Record<string, string>>

function isInvisible(element: string, attributes: Attributes): boolean {
  // A whole page is hidden until its scripts have run.
  if (element === 'html' || element === 'body') return false
  const { id = '', hidden, style = '', class: names = '' } = attributes
  // React streams the text of a page in hidden boxes, which a script then puts in their place.
  if (id.startsWith('S:')) return false
  // Formulas have a picture for those who can't see them otherwise.
  const isUnsaid = attributes['aria-hidden'] === 'true' && !names.includes('fallback-image')
  return hidden !== undefined || isUnsaid || INVISIBLE.test(style)
}

function tellingAttributes(element: string, attributes: Attributes): string {
  let written = ''
  const write = (name: string, value: string) => {
    written += ` ${name}="${value.replace(/&/g, '&amp;').replace(/"/g, '&quot;')}"`
  }
  for (const [name, value] of Object.entries(attributes)) {
    // Links within the page are those of its notes.
    const isTelling = TELLING.has(name) || (name === 'href' && value.startsWith('#'))
    if (isTelling || MEDIA.has(element) || element === 'script') write(name, value)
  }
  return written
}

const CAPTION = /<figcaption\b.{0,3000}?<\/figcaption>/gs
const BETWEEN_PARTS = /(?<=([^\s<>]))(?:<\/?(?:span|small|cite|time|a)\b[^<>]*>)+(?=([^\s<>]))/g

/**
 * Only their styles part a caption from the credits behind it, and those from their label:
 * <span>The harbour.</span><span><span>Credit</span>Anna Berg</span>
 */
const withCreditsApart = (page: string): string =>
  page.replace(CAPTION, caption =>
    caption.replace(BETWEEN_PARTS, (tags, last: string, next: string) => {
      const isCredit = /\bclass="[^"]*(?:credit|copyright|photographer)/i.test(tags)
      const isNewPart = /[\p{Ll}\p{N}\p{Pe}\p{Pf}.!?…]/u.test(last) && /[\p{Lu}©(]/u.test(next)
      return isCredit || isNewPart ? ` ${tags}` : tags
    }),
  )
