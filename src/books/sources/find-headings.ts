import { withoutReadings } from '@/analysis/articles/inline-readings'
import {
  isBare,
  isHeading,
  isNumbered,
  isPart,
  isShort,
  MAX_HEADING,
  withoutPage,
} from './headings'

// The headings of a plain text are paragraphs of their own. Titles can stand below their numbers.

/** Small letters number chapters too, and "Mild" can't be told from them. */
const NUMBER_LETTERS = /^[ivxlcdm]+[\s.:—-]*$/i

const startsHeading = (line: string) => isHeading(line) || NUMBER_LETTERS.test(line)

/** What a paragraph of nothing but headings consists of: a part and its first chapter, or a list. */
export function headingsIn(paragraph: string, isFirst = startsHeading): string[] {
  const written = withoutReadings(paragraph)
  if (!isShort(written)) return []
  const headings: string[] = []
  for (const line of written.split('\n').map(bareLine)) {
    const last = headings.at(-1)
    if (last ? isNext(last, line) : isFirst(line)) headings.push(line)
    else if (last && isTitleOf(last, line)) headings.push(`${headings.pop()} ${line}`)
    else return []
  }
  return headings
}

/** Without the brackets of a picture's description, which can begin or end with a heading. */
const bareLine = (line: string) => {
  const words = withoutPage(line)
    .replace(/^[\s[]+|\s+$/g, '')
    // "— I —"; "- 12 -" is a page.
    .replace(/^[-–—]+\s*([IVXLC]+)\s*[-–—]+$/, '$1')
  return words.includes('[') ? words : words.replace(/[\s\]]+$/, '')
}

/** "LETTER FROM HOME" below "CHAPTER V" is its title, and a chapter of its own below "PART V". */
const isNext = (last: string, line: string) =>
  isBare(line) || (isNumbered(line) && (isPart(last) || !isBare(last)))

/** Verses can have a number above them as well. */
const isTitleOf = (heading: string, line: string) =>
  !/[,;]$/.test(line) && !(isBare(heading) && /^\p{Ll}/u.test(line))

/**
 * Tells the headings of a text that may number its chapters 1, 2, 3. Out of order, and in other
 * texts, such numbers can be anything.
 */
export function headingTeller(paragraphs: readonly string[]): (paragraph: string) => string[] {
  const numbers = new Set(paragraphs.map(numberOf))
  if (![1, 2, 3].every(number => numbers.has(number))) return paragraph => headingsIn(paragraph)
  let last = 0
  return paragraph => {
    const number = numberOf(paragraph)
    if (number === null || (number !== 1 && number !== last + 1)) return headingsIn(paragraph)
    last = number
    return headingsIn(paragraph, () => true)
  }
}

function numberOf(paragraph: string): number | null {
  const [, number] = /^(\d{1,3})\.?(?:\n|$)/.exec(paragraph) ?? []
  return number ? Number(number) : null
}

/** Whether a paragraph is the title of the number above it: "DOWN THE RABBIT-HOLE". */
export const isTitleBelow = (heading: string, paragraph: string): boolean =>
  isBare(heading) &&
  paragraph.length <= MAX_HEADING &&
  count(paragraph, /\p{Lu}/gu) > count(paragraph, /\p{Ll}|\p{Lo}/gu)

const count = (text: string, wanted: RegExp) => text.match(wanted)?.length ?? 0
