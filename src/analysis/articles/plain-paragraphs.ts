import { withoutReadings } from './inline-readings'

// Plain texts know neither paragraphs nor headings. People part paragraphs with blank lines, with
// line breaks, or with the space at their beginning. And where a text was copied from a page, a book
// or a mail, its lines can end within sentences.

/** The paragraphs of a plain text, each in one line. */
export const plainParagraphs = (text: string): string[] =>
  cutParagraphs(text)
    .map(paragraph => paragraph.trim())
    .filter(Boolean)

function cutParagraphs(written: string): string[] {
  const text = withSoftHyphens(written.replace(QUOTE_MARKS, ''))
  const lines = text.split('\n')
  const hasIndents = someAreIndented(lines)
  const parts = lines
    .map(line => {
      if (HEADING_LINE.test(withoutReadings(line))) return `\n${line}\n`
      return hasIndents && INDENT.test(line) ? `\n${line}` : line
    })
    .join('\n')
    .split(/\n\s*\n/)
    .map(part => part.trim().split('\n'))
  const isFull = fullLines(parts)
  if (!isFull && !linesGoOn(lines)) return linesOf(text)
  return parts.flatMap(part => {
    const breaks = breaksOf(part)
    const isBroken =
      (isFull && breaks.some(isFull)) ||
      (WHOLE.test(part.at(-1)!) && areMost(breaks.filter(isOpen), goesOn))
    return isBroken ? joinLines(part.join('\n')) : linesOf(part.join('\n'))
  })
}

/** Between characters of these scripts, and their punctuation, a line break stands for nothing. */
const SPACELESS_BREAK =
  /\n(?<=[\p{Script=Han}\p{Script=Thai}\u3000-\u30FF\uFF01-\uFF60\uFFF9-\uFFFB…―]\n)(?=[\p{Script=Han}\p{Script=Thai}\u3000-\u30FF\uFF01-\uFF60\uFFF9-\uFFFB…―])/gu

/** Nor does one between a number and what it counts: with a space, 1 人 isn't read ひとり. */
const BREAK_AT_NUMBER =
  /\n(?:(?<=\d\n)(?=[\p{Script=Han}\u3000-\u30FF\uFFF9])|(?<=[\p{Script=Han}\u3000-\u30FF\uFFFB]\n)(?=\d))/gu

/** "well-known", but "pre- and post-war". */
const WITHIN_WORD = /\n(?<=\p{L}-\n)(?=\p{L})(?!(?:and|or|und|oder)\s)|\u00AD\n/gu

export const joinLines = (paragraph: string): string =>
  paragraph
    .replace(/\s*\n\s*/g, '\n')
    .replace(SPACELESS_BREAK, '')
    .replace(BREAK_AT_NUMBER, '')
    .replace(WITHIN_WORD, '')
    .replaceAll('\n', ' ')

const HYPHEN = /(?<=\p{L})[-\u2010](?=\n\s*\p{Ll})/gu

/** Where many lines end with a hyphen, a typesetter has put them there: "inter-\nnational". */
function withSoftHyphens(text: string): string {
  const count = text.match(HYPHEN)?.length ?? 0
  const isTypeset = count > 1 && count * 20 > text.split('\n').length
  return isTypeset ? text.replace(HYPHEN, '\u00AD') : text
}

/** Before the lines of a mail that another answers. */
const QUOTE_MARKS = /^(?:> ?)+/gm
/** Within what somebody says in a script: "アキ「話を\n聞いて！」". */
const BREAK_IN_SPEECH = /\n(?<=「[^「」\n]*[^「」\n。！？!?…]\n)[ \t\u3000]*(?=[^「」\n]+」)/g

const linesOf = (text: string) => text.replace(BREAK_IN_SPEECH, '').split('\n')

/** Long lines that end so are whole. */
const END = /[.。．！？!?…」』”"’'»)）】》:：;；—―─।؟۔]\s*$/
const MAX_SHORT = 15
/** Whoever breaks lines by hand breaks them before this. */
const MAX_WIDTH = 120

/** Whether lines may be broken within sentences. */
function linesGoOn(lines: readonly string[]): boolean {
  const long = lines
    .map(withoutReadings)
    .filter((line, i) => line.length > MAX_SHORT && lines[i + 1]?.trim())
  const share = (isSo: (line: string) => boolean) => long.filter(isSo).length / long.length
  return share(line => line.length > MAX_WIDTH) < 0.05 && share(line => !END.test(line)) > 0.2
}

const INDENT = /^(?:\u3000|\t| {2,})\S/
const HEADING_LINE = /^\s*第[\d０-９一二三四五六七八九十百千〇零]+[章回話话](?:\s.{0,30})?$/

/** Where all lines begin with a space, it says nothing. */
function someAreIndented(lines: readonly string[]): boolean {
  const written = lines.filter(line => line.trim() !== '')
  return written.filter(line => INDENT.test(line)).length < written.length * 0.7
}

type Break = { before: string; after: string }

const breaksOf = (part: readonly string[]): Break[] =>
  part.slice(1).map((after, i) => ({ before: part[i]!, after: after.trim() }))

const isOpen = ({ before }: Break) => !END.test(before)

const areMost = (breaks: readonly Break[], isSo: (lineBreak: Break) => boolean) =>
  breaks.filter(isSo).length > breaks.length * 0.7

/** In halves of a Chinese character. */
function widthOf(line: string): number {
  const text = withoutReadings(line).trimEnd()
  return 2 * text.length - text.replace(/[\u2E80-\uFF60]+/g, '').length
}

const FIRST_WORD = /^(?:[\u2E80-\uFF60]|[^\s\u2E80-\uFF60]+)/
const FULL_STOP = /[。．]|\.(?:\s|$)/

/**
 * Tells where a line ends because the next word had no room. Null for a text that isn't broken so:
 * the lines of songs, lists and chats end anywhere, and seldom with a full stop.
 */
function fullLines(parts: readonly (readonly string[])[]): ((lineBreak: Break) => boolean) | null {
  const lines = parts.flat()
  const widths = lines.map(widthOf).sort((a, b) => a - b)
  // A few lines may stick out.
  const width = widths[Math.floor(widths.length * 0.95)] ?? 0
  const isFull = ({ before, after }: Break) =>
    widthOf(before) + widthOf(FIRST_WORD.exec(after)?.[0] ?? '') >= width - 2
  // Verses and addresses stand in prose too.
  const long = parts.flatMap(breaksOf).filter(({ before }) => widthOf(before) > width / 2)
  const isProse = lines.some(line => FULL_STOP.test(line))
  const areOpen = long.filter(isOpen).length > long.length / 2
  return isProse && areOpen && areMost(long, isFull) ? isFull : null
}

const WHOLE = /[.。．][」』”"’'»)）]*$/

/** Of a line that somebody has broken by hand within a sentence. */
const goesOn = ({ before, after }: Break) =>
  /[、，,のをにがはでとへもやて]\s*$/.test(before) || /^\p{Ll}/u.test(after)
