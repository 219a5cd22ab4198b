import * as harfbuzz from 'harfbuzzjs'
import { expect, it } from 'vitest'
import { ADVANCES, FACES } from '@/design/text/faces'
import { COVERAGE } from '@/design/text/generated/coverage'
import { faces, phoneFace, readSlice } from './phone-faces.mjs'
import { readTables } from './sfnt.mjs'

function open(file: Buffer) {
  const face = new harfbuzz.Face(new harfbuzz.Blob(file))
  return { codes: [...face.collectUnicodes()], font: new harfbuzz.Font(face) }
}

it.each([
  ['TavolinSansJPP-Regular', COVERAGE.jp],
  ['TavolinMono-Bold', COVERAGE.mono],
])('joins the slices of %s into a font that matches the width tables', async (face, ranges) => {
  const file = await phoneFace(face)
  const hhea = readTables(file).get('hhea')!
  const { ascEm, descEm, gapEm } = FACES[face]!
  const metrics = [4, 6, 8].map(place => hhea.readInt16BE(place) / 1000)
  expect(metrics).toEqual([ascEm, -descEm, gapEm])

  const { codes, font } = open(file)
  expect(codes[0]).toBe(ranges[0])
  expect(codes.at(-1)).toBe(ranges.at(-1))
  const { x, d } = ADVANCES[face]!
  const wrong = codes.filter(
    code => font.glyphHAdvance(font.nominalGlyph(code)!) !== (x[code] ?? d),
  )
  expect(wrong).toEqual([])

  for (const name of faces[face]!) {
    const slice = open(await readSlice(name))
    const last = slice.codes.at(-1)!
    const outlines = [slice.font, font].map(one => one.glyphToPath(one.nominalGlyph(last)!))
    expect(outlines[1]).toBe(outlines[0])
  }
})
