// Extracts the letters of the language badges from public fonts: node scripts/make-lang-glyphs.mjs
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import fontverter from 'fontverter'
import * as harfbuzz from 'harfbuzzjs'
import { mustRun, root } from './steps/run.mjs'

/** The letters for each language, and a font that has them. */
const GLYPHS = {
  ja: ['あ', 'noto-sans-jp@5.3.1'],
  'zh-Hans': ['文', 'noto-sans-sc@5.3.1'],
  'zh-Hant': ['繁', 'noto-sans-tc@5.3.1'],
  ko: ['한', 'noto-sans-kr@5.3.1'],
  en: ['En', 'noto-sans@5.3.1'],
  es: ['ñ', 'noto-sans@5.3.1'],
  fr: ['ç', 'noto-sans@5.3.1'],
  de: ['ß', 'noto-sans@5.3.1'],
  it: ['it', 'noto-sans@5.3.1'],
  pt: ['ã', 'noto-sans@5.3.1'],
  ru: ['Я', 'noto-sans@5.3.1'],
  ar: ['ع', 'noto-sans-arabic@5.3.0'],
  th: ['ก', 'noto-sans-thai@5.3.0'],
  vi: ['đ', 'noto-sans@5.3.1'],
  id: ['id', 'noto-sans@5.3.1'],
  nl: ['ij', 'noto-sans@5.3.1'],
  sv: ['å', 'noto-sans@5.3.1'],
  hi: ['अ', 'noto-sans-devanagari@5.3.0'],
  bn: ['অ', 'noto-sans-bengali@5.3.0'],
}
const WEIGHT = 600
/** The glyphs are centred on the origin, which is the middle of the badge. */
const [MAX_WIDTH, MAX_HEIGHT] = [68, 60]

const cache = join(root, 'node_modules/.cache/lang-glyphs')
const sources = [
  ...new Set(Object.values(GLYPHS).map(([, font]) => `@fontsource-variable/${font}`)),
]
await mustRun('Fetching the fonts', [
  ...['npm', 'install', '--no-save', '--no-audit', '--no-fund', '--prefix', cache, ...sources],
])

const folderOf = font => join(cache, 'node_modules/@fontsource-variable', font.split('@')[0])

const includes = (ranges, code) =>
  ranges.split(',').some(range => {
    const [first, last = first] = range.replace('U+', '').split('-')
    return code >= Number.parseInt(first, 16) && code <= Number.parseInt(last, 16)
  })

/** Opens the slice of a font that has the text's first character, as the style sheet says. */
async function openFont(font, text) {
  const css = readFileSync(join(folderOf(font), 'index.css'), 'utf8')
  const slices = [...css.matchAll(/url\((\S+?\.woff2)\)[^}]*unicode-range:\s*([^;}]+)/g)]
  const [, file] = slices.find(([, , ranges]) => includes(ranges, text.codePointAt(0)))
  const sfnt = await fontverter.convert(readFileSync(join(folderOf(font), file)), 'sfnt')
  const opened = new harfbuzz.Font(new harfbuzz.Face(new harfbuzz.Blob(sfnt)))
  opened.setVariations([new harfbuzz.Variation('wght', WEIGHT)])
  return opened
}

/** Returns the text's outlines as [letter, x, y, x, y …], with y pointing up. */
function outlinesOf(font, text) {
  const buffer = new harfbuzz.Buffer()
  buffer.addText(text)
  buffer.guessSegmentProperties()
  harfbuzz.shape(font, buffer)
  const positions = buffer.getGlyphPositions()
  let pen = 0
  return buffer.getGlyphInfos().flatMap(({ codepoint }, index) => {
    const start = pen
    pen += positions[index].xAdvance
    const path = font.glyphToPath(codepoint)
    return [...path.matchAll(/([A-Z])([^A-Z]*)/g)].map(([, letter, numbers]) => [
      letter,
      ...(numbers.match(/-?[\d.]+/g) ?? []).map((n, i) => Number(n) + (i % 2 === 0 ? start : 0)),
    ])
  })
}

function centred(outlines) {
  const points = outlines.flatMap(([, ...numbers]) => numbers)
  const [xs, ys] = [0, 1].map(odd => points.filter((_, i) => i % 2 === odd))
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const [bottom, top] = [Math.min(...ys), Math.max(...ys)]
  const scale = Math.min(MAX_WIDTH / (right - left), MAX_HEIGHT / (top - bottom))
  const place = (n, i) =>
    i % 2 === 0 ? (n - (left + right) / 2) * scale : ((bottom + top) / 2 - n) * scale
  return outlines
    .map(
      ([letter, ...numbers]) =>
        letter +
        numbers
          .map(place)
          .map(n => +n.toFixed(1))
          .join(' '),
    )
    .join('')
}

const rows = []
for (const [lang, [text, font]] of Object.entries(GLYPHS)) {
  const path = centred(outlinesOf(await openFont(font, text), text))
  rows.push(`  '${lang}': '${path}',`)
}

const target = join(root, 'src/screens/settings/language/generated')
mkdirSync(target, { recursive: true })
writeFileSync(
  join(target, 'lang-glyphs.ts'),
  [
    '// Made by scripts/make-lang-glyphs.mjs.',
    'export const LANG_GLYPHS = {',
    ...rows,
    '}',
    '',
  ].join('\n'),
)
copyFileSync(join(folderOf('noto-sans'), 'LICENSE'), join(target, 'OFL-noto-sans.txt'))
console.log(`${rows.length} letters`)
