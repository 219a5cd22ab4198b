// Phones don't load fonts in slices, so this joins the slices of each font into one TrueType file.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import fontverter from 'fontverter'
import * as harfbuzz from 'harfbuzzjs'
import * as sfnt from './sfnt.mjs'

const fontsFolder = fileURLToPath(new URL('../../assets/fonts', import.meta.url))

/** The slices of each face. @type {Record<string, string[]>} */
export const faces = JSON.parse(readFileSync(join(fontsFolder, 'faces.json'), 'utf8'))

/** @param {string} name @returns {Promise<Buffer>} */
export const readSlice = name =>
  fontverter.convert(readFileSync(join(fontsFolder, 'slices', name)), 'sfnt')

/** @param {string} face @returns {Promise<Buffer>} */
export async function phoneFace(face) {
  const files = []
  // One at a time: the WOFF2 decoder has a single memory.
  for (const name of faces[face]) files.push(await readSlice(name))
  const slices = files.map(sfnt.readTables)
  const glyphs = slices.map(sfnt.readGlyphs)
  const glyphOf = new Map()
  let first = 0
  for (const [index, file] of files.entries()) {
    const source = new harfbuzz.Face(new harfbuzz.Blob(file))
    const font = new harfbuzz.Font(source)
    for (const code of [...source.collectUnicodes()])
      glyphOf.set(code, first + font.nominalGlyph(code))
    first += glyphs[index].length
  }
  const metrics = slices.flatMap(sfnt.readMetrics)
  // All other tables are the same in every slice.
  const [tables] = slices
  tables.set('cmap', sfnt.characterTable(glyphOf))
  sfnt.writeGlyphs(tables, glyphs.flat())
  sfnt.writeMetrics(tables, metrics)
  return sfnt.writeTables(tables)
}

/** Writes the fonts to this folder of the Android project. React Native finds them by file name. */
export async function writePhoneFaces(folder) {
  mkdirSync(folder, { recursive: true })
  for (const face of Object.keys(faces)) {
    writeFileSync(join(folder, `${face}.ttf`), await phoneFace(face))
  }
}
