import { keepLines } from './junk-lines'
import { toSentences } from './sentences'

// The text of whatever is read rather than heard (articles, clips, chapters of books) is stored as
// lines of one sentence each. Lines that begin with this private character say something about
// the others.
const MARK = '\uE000'

/** The first line of a text that has kept its images, or never had any. */
export const IMAGES_KEPT = `${MARK}v2`
/** Is in a text that knows its paragraphs. */
export const PARAS_KEPT = `${MARK}p2`
/** The next sentence begins a paragraph. */
const PARA_LINE = `${MARK}p`
const IMAGE = `${MARK}img `

export type ArticleImage = {
  /** How many sentences stand before it. */
  at: number
  src: string
  alt: string
}

export type ArticleContent = {
  lines: string[]
  images: ArticleImage[]
  /** Which lines begin a paragraph, the first one included; absent where that isn't known. */
  paras?: number[]
}

export const imageLine = (src: string, alt = ''): string =>
  `${IMAGE}${src.replace(/\s/g, '%20')} ${alt.replace(/\s+/g, ' ').trim()}`.trimEnd()

export const isImageLine = (line: string): boolean => line.startsWith(IMAGE)

/** The address of an image on the page at `base`, or null where it has none on the web. */
export function webImage(url: string | null | undefined, base: string): string | null {
  if (!url) return null
  try {
    const { protocol, href } = new URL(url.trim(), base)
    return /^https?:$/.test(protocol) ? href : null
  } catch {
    return null
  }
}

function readImageLine(line: string): Omit<ArticleImage, 'at'> {
  const [src = ''] = line.slice(IMAGE.length).split(' ', 1)
  return { src, alt: line.slice(IMAGE.length + src.length).trim() }
}

/** The stored form of lines that are a paragraph or an image each. */
export const paragraphLines = (lines: readonly string[]): string[] =>
  lines.flatMap(line => {
    if (isImageLine(line)) return line
    // Pages use private characters for icons.
    const sentences = toSentences(line.replaceAll(MARK, ''))
    return sentences.length > 0 ? [PARA_LINE, ...sentences] : []
  })

export function splitArticle(text: string): ArticleContent {
  const lines: string[] = []
  const images: ArticleImage[] = []
  const starts = new Set<number>()
  for (const line of text.split('\n')) {
    if (line === PARA_LINE) starts.add(lines.length)
    else if (isImageLine(line)) {
      const image = readImageLine(line)
      if (image.src) images.push({ at: lines.length, ...image })
    } else if (line !== '' && !line.startsWith(MARK)) lines.push(line)
  }
  if (starts.size === 0) return { lines, images }
  // A line before the first mark begins a paragraph too.
  const paras = [...new Set([0, ...starts])].filter(start => start < lines.length)
  return { lines, images, paras }
}

/** The lines of a stored web text without its junk, repeated images and marks about its version. */
export function tidyWithImages(lines: readonly string[], title = ''): string[] {
  const texts = lines.filter(line => !line.startsWith(MARK))
  const isKept = keepLines(texts, title).values()
  const sources = new Set<string>()
  return lines.filter(line => {
    if (line === PARA_LINE) return true
    if (!line.startsWith(MARK)) return isKept.next().value === true
    if (!isImageLine(line)) return false
    const { src } = readImageLine(line)
    const isNew = !sources.has(src)
    sources.add(src)
    return isNew
  })
}
