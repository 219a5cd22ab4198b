// Values of numbers in Chinese characters.

const DIGITS = new Map(
  ['零〇', '一', '二两兩', '三', '四', '五', '六', '七', '八', '九'].flatMap((chars, digit) =>
    [...chars].map(char => [char, digit]),
  ),
)
const PLACES = new Map([
  ['十', 10],
  ['百', 100],
  ['千', 1000],
  ['万', 1e4],
  ['萬', 1e4],
  ['亿', 1e8],
  ['億', 1e8],
])
/** Larger sums would be inexact. */
const MAX_VALUE = 1e15

export const hanDigit = (char: string): number | undefined => DIGITS.get(char)

export const isHanNumeral = (char: string): boolean => DIGITS.has(char) || PLACES.has(char)

/**
 * Returns the value of a number such as 一百五十, or null for a mere sequence of digits, as in years.
 */
export function hanValue(chars: readonly string[]): number | null {
  let total = 0
  /** Value before the next 万 or 亿. */
  let section = 0
  let digit: number | null = null
  let lastPlace = 1
  let passedZero = false
  for (const char of chars) {
    const place = PLACES.get(char)
    if (place === undefined) {
      if (digit !== null) return null
      const value = DIGITS.get(char)!
      if (value === 0) passedZero = true
      else digit = value
      continue
    }
    if (place < 1e4) section += (digit ?? 1) * place
    else {
      const count = section + (digit ?? 0)
      if (place === 1e4) total += (count || 1) * place
      else total = (total + (count || (total === 0 ? 1 : 0))) * place
      section = 0
    }
    digit = null
    lastPlace = place
    passedZero = false
  }
  // 一百五 is 150, but 一百零五 is 105.
  const lastDigit = (digit ?? 0) * (lastPlace >= 100 && !passedZero ? lastPlace / 10 : 1)
  const value = total + section + lastDigit
  return value < MAX_VALUE ? value : null
}
