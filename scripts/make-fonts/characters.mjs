// Which characters the faces carry, and in which slices the browser fetches them: a page loads
// a slice once it shows one of its characters, so what is used together should lie together.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/** All characters of an old two-byte encoding whose bytes lie in these ranges. */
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

// The Japanese standard set with the name characters that every system adds to it (髙, 﨑).
const japanese = charactersOf('euc-jp', [0xa1, 0xfe])
// School kanji that the standard set only has in another form.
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
const wideSigns = between([0x2329, 0x232a], [0x3000, 0x303f], [0xff01, 0xff60], [0xffe0, 0xffe6])
const circledNumbers = between([0x2460, 0x2473])
const kana = between([0x3041, 0x30ff], [0x31f0, 0x31ff])
const otherLetters = between([0x100, 0x24f], [0x370, 0x52f], [0x1e00, 0x1eff])
const otherSigns = between([0x20a0, 0x20bf], [0x2100, 0x2bff], [0x3200, 0x33ff], [0xff61, 0xff9f])

const everyText = [...latin, ...punctuation, ...wideSigns, ...circledNumbers]

/** Han characters, the most used on the web first, as the slices of public web fonts tell. */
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

// Every page uses some of the common characters, so small slices spare it the others.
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

/** Each slice as sorted code points, a character being in the first one that has it. */
function distinct(slices) {
  const seen = new Set()
  return slices.map(slice => {
    const fresh = new Set(slice.filter(character => !seen.has(character)))
    for (const character of fresh) seen.add(character)
    return [...fresh].map(character => character.codePointAt(0)).sort((a, b) => a - b)
  })
}

/** The slices of each set of characters. `packages` is the folder that holds the sources. */
export function slicesOf(packages) {
  // The characters of the app's own texts, the most used first: a first screen is made of them.
  const interfaceFirst = [...readFileSync(new URL('interface.txt', import.meta.url), 'utf8').trim()]
  const chinese = new Set([
    ...interfaceFirst,
    ...byUse(packages, 'sc', simplified),
    ...byUse(packages, 'tc', everydayTraditional),
    ...byUse(packages, 'jp', everydayKanji),
  ])
  const kanji = new Set(byUse(packages, 'jp', [...japanese, ...newerSchoolKanji]))
  const signs = [everyText, kana, [...otherLetters, ...otherSigns, ...japanese, ...simplified]].map(
    slice => slice.filter(character => !isHan(character)),
  )
  return {
    cn: distinct([...signs, ...cut([...chinese])]),
    jp: distinct([...signs, ...cut([...kanji])]),
    mono: distinct([[...latin, ...between([0x100, 0x17f]), ...punctuation, '€', '−', '←', '→']]),
  }
}

/** Sorted code points as the first and last of each unbroken range. */
export function toRanges(codes) {
  const ranges = []
  for (const code of codes) {
    const last = ranges.at(-1)
    if (last && code === last[1] + 1) last[1] = code
    else ranges.push([code, code])
  }
  return ranges
}
