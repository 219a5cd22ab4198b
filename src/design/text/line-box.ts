import { CHROME, FACES } from './faces'

/** "normal" is the face's own height, a number a multiple of the size, `px` design pixels. */
export type LineHeight = 'normal' | number | { px: number }

/** One font of a line. */
export type InlineSpec = {
  face: string
  size: number
  /** The face's own without it. */
  lh?: LineHeight
  /** How far its glyphs are raised above the baseline, in device pixels. */
  shiftPx?: number
}

/** In design pixels, measured from the top of a line. */
export type TextPlacement = {
  lineHeight: number
  /** Where the baseline belongs. */
  cssBaseline: number
  /** Where the phone's text view puts it. */
  rnBaseline: number
  /** How far down the text has to move for the two to meet. */
  top: number
  /** Room above and below the lines for glyphs that reach out of them. */
  pad: number
}

const round = (value: number) => Math.floor(value + 0.5)

/** How far a font reaches above and below the baseline, in whole device pixels as in browsers. */
export function chromeInline({ face, size, lh = 'normal' }: InlineSpec, scale: number) {
  const { ascEm, descEm, gapEm } = FACES[face]!
  const devicePx = size * scale
  const ascent = round(ascEm * devicePx)
  const descent = round(descEm * devicePx)
  const height = lineHeightPx(lh, devicePx, scale, ascent + descent + round(gapEm * devicePx))
  const top = Math.floor((height - (ascent + descent)) / 2) + ascent
  return { top, bottom: height - top }
}

function lineHeightPx(lh: LineHeight, devicePx: number, scale: number, normal: number) {
  if (lh === 'normal') return normal
  if (typeof lh === 'object') return lh.px * scale
  // Browsers keep 1/64 of a pixel. The last term saves products that only rounding made uneven.
  return Math.floor(lh * devicePx * 64 + 0.000001) / 64
}

export function lineBox(main: InlineSpec, extras: readonly InlineSpec[], scale = CHROME.dsf) {
  let top = -Infinity
  let bottom = -Infinity
  for (const spec of [main, ...extras]) {
    const inline = chromeInline(spec, scale)
    const shift = spec.shiftPx ?? 0
    top = Math.max(top, inline.top + shift)
    bottom = Math.max(bottom, inline.bottom - shift)
  }
  return { height: (top + bottom) / scale, baseline: top / scale }
}

/** How far a superscript is raised in a text of that size, in device pixels. */
export const supShiftPx = (size: number, scale: number) => (size * scale) / 3 + 1

/** Where the phone's text view puts the baseline in a line of that height. */
export function rnBaseline(specs: readonly InlineSpec[], height: number) {
  let descent = 0
  let content = 0
  for (const { face, size } of specs) {
    const { ascEm, descEm, gapEm } = FACES[face]!
    descent = Math.max(descent, descEm * size)
    content = Math.max(content, (ascEm + descEm + gapEm) * size)
  }
  const spare = height >= content ? (height - content) / 2 : 0
  return height - descent - spare
}

export function placeText(
  main: InlineSpec,
  extras: readonly InlineSpec[] = [],
  scale = CHROME.dsf,
): TextPlacement {
  const { height, baseline } = lineBox(main, extras, scale)
  const native = rnBaseline([main, ...extras.filter(spec => !spec.shiftPx)], height)
  const largest = Math.max(main.size, ...extras.map(spec => spec.size))
  return {
    lineHeight: height,
    cssBaseline: baseline,
    rnBaseline: native,
    top: round(scale * (baseline - native)) / scale,
    pad: round(scale * 0.5 * largest) / scale,
  }
}
