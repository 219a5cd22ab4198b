import { FACES } from './faces'
import type { MeasureLine } from './ta-layout'

const round = (value: number) => Math.floor(value + 0.5)

/**
 * On Android, React Native rounds lines up to whole pixels, and puts the larger half of the leading
 * above the letters.
 */
export const measureLine: MeasureLine = (fonts, height, scale) => {
  const reach = (em: 'ascEm' | 'descEm') =>
    Math.max(...fonts.map(({ face, size }) => round(FACES[face]![em] * size * scale)))
  const ascent = reach('ascEm')
  const pixels = Math.ceil(height * scale - 0.001)
  const leading = pixels - ascent - reach('descEm')
  return {
    // React Native rounds up. Half a pixel less keeps rounding errors from adding a pixel.
    lineHeight: (pixels - 0.5) / scale,
    height: pixels / scale,
    baseline: (ascent + Math.ceil(leading / 2)) / scale,
  }
}
