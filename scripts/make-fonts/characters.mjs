// Decides which characters the fonts have, and how they are divided into slices. The browser loads a
// slice when a page has one of its characters, so characters that are used together belong together.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/** Returns all characters of a two-byte encoding whose bytes are in these ranges. */
function charactersOf(encoding, [firstLead, lastLead], trails = [[0xa1, 0xfe]]) {
  const decoder = new TextDecoder(encoding)
  const characters = []
  for (let lead = firstLead; lead <= lastLead; lead++) {
    for (const [first, last] of trails) {
      for (let trail = first; trail <= last; trail++) {
        characters.push(decoder.decode(Uint8Array.of(lead, trail)))
      }
    }
  }
  return characters.filter(text => /^[^\p{ASCII}\p{Co}\ufffd]$/u.test(text))
}

// The Japanese standard set, with the characters for names that every system adds to it (髙, 﨑).
const japanese = charactersOf('euc-jp', [0xa1, 0xfe])
// School kanji that the standard set has only in another form.
const newerSchoolKanji = [...'𠮟塡剝頰']
const everydayKanji = charactersOf('euc-jp', [0xb0, 0xcf])
const simplified = charactersOf('gbk', [0xa1, 0xf7])
const everydayTraditional = charactersOf(
  'big5',
  [0xa4, 0xc6],
  [
    [0x40, 0x7e],
    [0xa1, 0xfe],
  ],
)

const isHan = character => /\p{Script=Han}/u.test(character) && character >= '\u3400'

function between(...ranges) {
  return ranges.flatMap(([first, last]) =>
    Array.from({ length: last - first + 1 }, (_, index) => String.fromCodePoint(first + index)),
  )
}

const latin = between([0x20, 0x7e], [0xa0, 0xac], [0xae, 0xff])
const punctuation = between([0x2010, 0x2027], [0x2030, 0x205e])
const widePunctuation = between(
  [0x2329, 0x232a],
  [0x3000, 0x303f],
  [0xff01, 0xff60],
  [0xffe0, 0xffe6],
)
const circledNumbers = between([0x2460, 0x2473])
const kana = between([0x3041, 0x30ff], [0x31f0, 0x31ff])
const otherLetters = between([0x100, 0x24f], [0x370, 0x52f], [0x1e00, 0x1eff])
const otherSymbols = between([0x20a0, 0x20bf], [0x2100, 0x2bff], [0x3200, 0x33ff], [0xff61, 0xff9f])

const everyText = [...latin, ...punctuation, ...widePunctuation, ...circledNumbers]

/** Sorts Han characters by their frequency on the web, which slices of public web fonts show. */
function byUse(packages, language, characters) {
  const file = join(packages, `@fontsource-variable/noto-sans-${language}/unicode.json`)
  const slices = Object.values(JSON.parse(readFileSync(file, 'utf8'))).reverse()
  const ordered = slices.flatMap(slice =>
    between(
      ...slice.split(',').map(range => {
        const [first, last = first] = range.replace('U+', '').split('-')
        return [Number.parseInt(first, 16), Number.parseInt(last, 16)]
      }),
    ),
  )
  const wanted = new Set(characters.filter(isHan))
  return [...ordered.filter(character => wanted.has(character)), ...wanted]
}

// Every page needs some common characters. With small slices, it loads few others.
const COMMON = { characters: 1500, perSlice: 125 }
const RARE_PER_SLICE = 400

function cut(characters) {
  const slices = []
  for (let at = 0; at < characters.length; at += slices.at(-1).length) {
    const length = at < COMMON.characters ? COMMON.perSlice : RARE_PER_SLICE
    slices.push(characters.slice(at, at + length))
  }
  return slices
}

/** Returns slices as sorted code points. A character stays only in the first slice that has it. */
function distinct(slices) {
  const seen = new Set()
  return slices.map(slice => {
    const fresh = new Set(slice.filter(character => !seen.has(character)))
    for (const character of fresh) seen.add(character)
    return [...fresh].map(character => character.codePointAt(0)).sort((a, b) => a - b)
  })
}

/** Returns the slices of each character set. `packages` is the folder with the sources. */
export function slicesOf(packages) {
  // The characters of the app's own texts come first, because the first screen needs them.
  const interfaceFirst = [...readFileSync(new URL('interface.txt', import.meta.url), 'utf8').trim()]
  const chinese = new Set([
    ...interfaceFirst,
    ...byUse(packages, 'sc', simplified),
    ...byUse(packages, 'tc', everydayTraditional),
    ...byUse(packages, 'jp', everydayKanji),
  ])
  const kanji = new Set(byUse(packages, 'jp', [...japanese, ...newerSchoolKanji]))
  const symbols = [
    everyText,
    kana,
    [...otherLetters, ...otherSymbols, ...japanese, ...simplified],
  ].map(slice => slice.filter(character => !isHan(character)))
  return {
    cn: distinct([...symbols, ...cut([...chinese])]),
    jp: distinct([...symbols, ...cut([...kanji])]),
    mono: distinct([[...latin, ...between([0x100, 0x17f]), ...punctuation, '€', '−', '←', '→']]),
  }
}

/** Merges sorted code points into ranges, each with its first and last one. */
export function toRanges(codes) {
  const ranges = []
  for (const code of codes) {
    const last = ranges.at(-1)
    if (last && code === last[1] + 1) last[1] = code
    else ranges.push([code, code])
  }
  return ranges
}
