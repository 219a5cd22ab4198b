import { withoutReadings, withReading } from '@/analysis/articles/inline-readings'
import { HEADING_MARK } from '../sources/chapters'
import { drawnCharacter } from '../sources/drawn-characters'
import { withRepeats } from '../sources/repeat-marks'

// Text files know neither paragraphs nor headings. People part paragraphs with blank lines, with
// line breaks, or with the space at their beginning.

/** The text of a file with blank lines between its paragraphs, and what is marked as a heading. */
export function plainToBookText(file: string): string {
  const text = readMarkup(file.replace(/\r\n?/g, '\n'))
  const lines = text.split('\n')
  if (!linesGoOn(lines)) return lines.join('\n\n')
  const hasIndents = someAreIndented(lines)
  return lines
    .map(line => {
      if (HEADING_LINE.test(withoutReadings(line))) return `\n${line}\n`
      return hasIndents && INDENT.test(line) ? `\n${line}` : line
    })
    .join('\n')
}

/** Long lines that end so are whole. */
const END = /[.。．！？!?…」』”"’'»)）】》:：;；—―─।؟۔]\s*$/
const MAX_SHORT = 15
/** Whoever breaks lines by hand breaks them before this. */
const MAX_WIDTH = 120

/** Whether lines are broken within sentences, to fit a width. */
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

// Japanese libraries write readings and notes into the text itself, and explain how at its head:
// "｜青空《あおぞら》", "第一章［＃「第一章」は大見出し］". Novels from the web have the same readings, and
// stress words: "《《絶対》》".

const EXPLANATION = /^-{5,}\n【テキスト中に現れる記号について】[\s\S]*?\n-{5,}$/m
const READING =
  /(?:[｜|]([^｜|《》\n]{1,30})|(?<![\p{Script=Han}々〆ヶ〓])([\p{Script=Han}々〆ヶ〓]+))《([ぁ-ゖァ-ヺー・ゝゞ]{1,20})》/gu
const HEADING_NOTE = /［＃「[^［］]*」は(?:同行|窓)?[大中小]見出し］/
const HEADING_START = /［＃(?:ここから)?(?:同行|窓)?[大中小]見出し］/

function readMarkup(text: string): string {
  const noted = text
    .replace(EXPLANATION, '')
    .replace(/※［＃([^［］]*)］/g, (_, description: string) => drawnCharacter(description))
  const kept = withRepeats(keepReadings(noted, EXPLANATION.test(text)))
  if (!kept.includes('［＃')) return kept
  return kept
    .split('\n')
    .map(line => {
      const isHeading = HEADING_NOTE.test(line) || HEADING_START.test(line)
      const words = line.replace(/［＃[^［］]*］/g, '')
      return isHeading && words.trim() ? `\n${HEADING_MARK}${words.trim()}\n` : words
    })
    .join('\n')
}

/** In other texts, such as all Chinese ones, the same brackets hold titles. */
function keepReadings(noted: string, isExplained: boolean): string {
  const text = noted.replace(/《《([^《》\n]+)》》/g, '$1')
  const readings = text.match(READING) ?? []
  const isUsual = readings.length >= 3 && readings.length >= 0.9 * (text.match(/《/g)?.length ?? 0)
  const isMarked = readings.some(reading => /^[｜|]/.test(reading))
  if (!isExplained && !isUsual && !isMarked) return text
  const kept = text.replace(READING, (_, marked?: string, word?: string, reading = '') =>
    withReading(marked ?? word ?? '', reading),
  )
  return isExplained ? kept.replace(/｜|《[^《》\n]*》/g, '') : kept
}
