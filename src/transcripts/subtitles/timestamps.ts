/** Converts the parts of a timestamp to ms. Missing hours and minutes count as 0. */
export const timeMs = (
  hours: string | undefined,
  minutes: string | undefined,
  seconds: string | undefined,
  ms: number,
): number => ((Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * 60 + Number(seconds)) * 1000 + ms

/** Formats "00:01:02,500", with the format's decimal separator. */
export function timestamp(ms: number, separator: ',' | '.'): string {
  const field = (value: number, digits: number) => String(Math.floor(value)).padStart(digits, '0')
  const hours = field(ms / 3_600_000, 2)
  const minutes = field((ms / 60_000) % 60, 2)
  const seconds = field((ms / 1000) % 60, 2)
  return `${hours}:${minutes}:${seconds}${separator}${field(ms % 1000, 3)}`
}
