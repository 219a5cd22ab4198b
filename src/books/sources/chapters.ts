import { withoutReadings } from '@/analysis/articles/inline-readings'
import { joinLines } from '@/analysis/articles/plain-paragraphs'

// Cuts the plain text of a book into its chapters. Lengths are in UTF-16 units.

export type BookChapter = {
  /** Empty for a part of a text that isn't divided by itself. */
  title: string
  /** Each in one line, with the readings that came with it. */
  paras: string[]
}

/** Begins a paragraph that whoever made the text knows to be a heading. */
export const HEADING_MARK = '§§'

export const MAX_HEADING = 100
/** What is shorter is no chapter but an entry of a table of contents, or a heading by mistake. */
export const MIN_CHAPTER = 400
const MAX_UNDIVIDED_PARAS = 90
const PARAS_IN_PART = 60

const CHAPTER_WORDS =
  'chapter|chapitre|capítulo|capitulo|capitolo|kapitel|hoofdstuk|kapitle|kapitlet|глава|book|livre|' +
  'libro|buch|part|partie|parte|teil|act|acte|akt|scene|canto|letter|stave|volume'
const WORD_END = String.raw`(?![\p{L}\p{N}_])`
const HEADINGS = [
  new RegExp(String.raw`^(?:${CHAPTER_WORDS})\s+(?:\d+|[a-zà-ÿ-]+)${WORD_END}[^\n]{0,80}$`, 'iu'),
  /^[ivxlcdm]+$/i,
  /^第[一二三四五六七八九十百千〇零\d]+[章回話话編编篇部節节卷][^\n]{0,40}$/,
  /^[一二三四五六七八九十百]+$/,
]
export const BARE_NUMBER = /^(?:[一二三四五六七八九十百]+|[ivxlcdm]+\.?|\d+\.?)$/i
const PART_WORD = new RegExp(
  `^(?:book|part|livre|partie|parte|libro|teil|buch|volume|act|acte|akt)${WORD_END}`,
  'iu',
)
const CJK_START = /^[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/u
const ONLY_NUMBERS = /^[一二三四五六七八九十百ivxlcdm\d.\s]+$/i

/** The text of a heading, or null for any other paragraph. */
function headingOf(paragraph: string): string | null {
  paragraph = withoutReadings(paragraph)
  if (paragraph.startsWith(HEADING_MARK)) {
    return paragraph.slice(HEADING_MARK.length).trim() || null
  }
  if (paragraph.length > MAX_HEADING || paragraph.includes('\n\n')) return null
  const words = paragraph.replace(/^[[\s]+/, '').replace(/[\s.\]:—-]+$/, '')
  if (!HEADINGS.some(heading => heading.test(words))) return null
  return paragraph.replace(/\s+/g, ' ').replace(/\]+$/, '').trim()
}

export const isPartTitle = (title: string) =>
  PART_WORD.test(title) || (CJK_START.test(title) && !ONLY_NUMBERS.test(title))

export const chapterLength = ({ paras }: BookChapter) =>
  paras.reduce((sum, para) => sum + withoutReadings(para).length, 0)

const FIGURE = /\[(?:Illustration|Ilustración|Abbildung|Illustrazione)\b/gi
const MAX_FIGURE = 2000

/** Takes out descriptions of pictures, but not the headings that are printed inside them. */
function dropFigures(text: string): string {
  let kept = ''
  let from = 0
  for (const { index } of text.matchAll(FIGURE)) {
    if (index < from) continue
    const end = figureEnd(text, index)
    const headings = paragraphsOf(text.slice(index + 1, end)).filter(headingOf)
    kept += text.slice(from, index) + headings.map(heading => `\n\n${heading}\n\n`).join('')
    from = end
  }
  return kept + text.slice(from)
}

function figureEnd(text: string, start: number): number {
  let depth = 0
  for (let at = start; at < Math.min(text.length, start + MAX_FIGURE); at++) {
    if (text[at] === '[') depth++
    if (text[at] === ']' && --depth === 0) return at + 1
  }
  // Somebody forgot to close it.
  const blankLine = text.indexOf('\n\n', start)
  return blankLine < 0 ? text.length : blankLine
}

export const paragraphsOf = (text: string): string[] =>
  text.split(/\n\s*\n/).map(part => part.trim())

/** A paragraph in one line, without the marks that plain texts give to stressed words. */
export const unwrap = (paragraph: string): string =>
  joinLines(paragraph).replace(/_([^_]+)_/g, '$1')

export function toChapters(text: string, bookTitle: string): BookChapter[] {
  const [frontMatter, ...sections] = sectionsOf(text, bookTitle)
  const whole = joinShort(frontMatter, sections).filter(
    chapter =>
      chapter.paras.length > 0 &&
      (chapter !== frontMatter || chapterLength(chapter) >= MIN_CHAPTER),
  )
  return whole.length > 1 ? whole : inParts((whole[0] ?? frontMatter).paras, bookTitle)
}

/** What stands before the first heading, and then below each. */
function sectionsOf(text: string, bookTitle: string): [BookChapter, ...BookChapter[]] {
  let section: BookChapter = { title: bookTitle, paras: [] }
  const sections: [BookChapter, ...BookChapter[]] = [section]
  for (const paragraph of paragraphsOf(dropFigures(text))) {
    if (!/[\p{L}\p{N}]/u.test(paragraph)) continue
    const heading = headingOf(paragraph)
    if (heading === null) {
      section.paras.push(unwrap(paragraph))
    } else {
      section = { title: heading, paras: [] }
      sections.push(section)
    }
  }
  return sections
}

/**
 * Joins what is too short for a chapter with the one before. The title of a part goes before the
 * numbers of its chapters.
 */
function joinShort(frontMatter: BookChapter, sections: readonly BookChapter[]): BookChapter[] {
  const chapters = [frontMatter]
  let part = ''
  for (const { title, paras } of sections) {
    const last = chapters.at(-1)!
    const isNumber = BARE_NUMBER.test(title)
    if (last !== frontMatter && chapterLength(last) < MIN_CHAPTER) {
      chapters.pop()
      if (isNumber && last.paras.length === 0 && isPartTitle(last.title)) part = last.title
      else chapters.at(-1)!.paras.push(...last.paras)
    }
    chapters.push({ title: part && isNumber ? `${part} · ${title}` : title, paras })
  }
  return chapters
}

/** A text without chapters, in pieces that can be read at a sitting. */
export function inParts(paras: string[], bookTitle: string): BookChapter[] {
  if (paras.length <= MAX_UNDIVIDED_PARAS) return [{ title: bookTitle, paras }]
  const parts: BookChapter[] = []
  for (let at = 0; at < paras.length; at += PARAS_IN_PART) {
    parts.push({ title: '', paras: paras.slice(at, at + PARAS_IN_PART) })
  }
  return parts
}
