import { decodeHTML } from 'entities'

// Old Japanese texts use characters that the encodings of their libraries lack. They are drawn, and
// described: "※［＃「特のへん＋廴＋聿」、第3水準1-87-71］". scripts/make-jis-characters.py made the
// table in which such numbers are looked up.

let rows: Readonly<Record<string, string>> = {}

/** The table is needed by few, and has to be there before a text is read. */
export async function loadDrawnCharacters(): Promise<void> {
  rows = (await import('../../../assets/books/jis-characters.json')).default
}

/** Stands for a character that nobody can tell. Printers used it so. */
const UNKNOWN_CHARACTER = '〓'

/** What Unicode lacks: "※［＃小書き平仮名ん、168-12］", "※［＃感嘆符三つ、626-10］". */
const SMALL_KANA = /小書き(?:平|片)仮名([ぁ-ゖァ-ヺ])/
const THREE_MARKS = /感嘆符三つ/

/** The character that a description speaks of. */
export function drawnCharacter(description: string): string {
  const [, code] = /U\+([\dA-F]{4,5})(?![\dA-F])/i.exec(description) ?? []
  if (code) return String.fromCodePoint(Number.parseInt(code, 16))
  const [, plane, row, cell] = /(?<!\d)([12])-(\d{1,2})-(\d{1,2})(?!\d)/.exec(description) ?? []
  const character = [...(rows[`${plane}-${Number(row)}`] ?? '')][Number(cell) - 1]?.trim()
  if (character) return character
  if (THREE_MARKS.test(description)) return '！！！'
  return SMALL_KANA.exec(description)?.[1] ?? UNKNOWN_CHARACTER
}

/** A word with its reading, or the sign "※", and the notes of the library behind it. */
const NOTED =
  /(<ruby>(?:(?!<\/ruby>).){0,300}<\/ruby>|※)((?:<span class="notes">［＃[^［］]*］<\/span>)+)/gs
const NOTE = /<span class="notes">.{0,500}?<\/span>|［＃[^［］]{0,500}］/gs

/** Takes out the notes of a library, which tell what character each "※" before them stands for. */
export const withoutNotes = (html: string): string =>
  html
    .replace(NOTED, (_, noted: string, notes: string) => {
      const descriptions = notes.match(/［＃[^［］]*］/g)?.values()
      return noted.replace(/※/g, () => drawnCharacter(descriptions?.next().value ?? ''))
    })
    .replace(NOTE, '')

/** Puts characters in place of their pictures. Other pictures stay. */
export const withDrawnCharacters = (html: string): string =>
  html.replace(/<img\b[^<>]*>/gi, image => {
    if (!/gaiji/i.test(image)) return image
    const alt = decodeHTML(/\balt\s*=\s*(["'])(.*?)\1/is.exec(image)?.[2] ?? '').trim()
    return [...alt].length === 1 && alt !== '※' ? alt : drawnCharacter(image)
  })
