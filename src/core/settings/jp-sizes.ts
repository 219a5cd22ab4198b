/** Scale factors for Japanese text, by the setting `jpStep`. */
export const JP_FACTORS = [0.6, 0.67, 0.8, 1, 1.33] as const

export type JpSizes = { sentence: number; article: number; preview: number; factor: number }

/** Font sizes in design pixels. */
export function jpSizes(step: number): JpSizes {
  const factor = JP_FACTORS[step] ?? 1
  const size = (base: number) => Math.round(base * factor * 2) / 2
  return { sentence: size(24), article: size(18), preview: size(24), factor }
}
