// Dates are read here and not by `Date.parse`, about which the phone and browsers disagree: the
// time is part of the key of an item without an id, and keys travel between devices.

const TIME = String.raw`(?<hour>\d{1,2}):(?<minute>\d{2})(?::(?<second>\d{2}(?:\.\d+)?))?`
const ZONE = String.raw`(?<zone>(?:gmt|utc?)?[+-]\d{2}:?\d{2}|[a-z]+)`

/** "2026-03-06T09:00:00+09:00" */
const ISO_8601 = new RegExp(
  String.raw`^(?<year>\d{4})[-/](?<month>\d{1,2})[-/](?<day>\d{1,2})(?:[t\s]+${TIME}\s*${ZONE}?)?`,
  'i',
)

/** "Fri, 06 Mar 2026 09:00:00 +0900" */
const RFC_822 = new RegExp(
  String.raw`(?<day>\d{1,2})[\s-]+(?<month>[a-z]{3})[a-z]*[\s-]+(?<year>\d{4}|\d{2})(?:\s+${TIME}\s*${ZONE}?)?`,
  'i',
)

/** "Dec 19, 2026 5:30 PM", "Sat Dec 19 2026 09:00:00 GMT+0900 (JST)" */
const MONTH_FIRST = new RegExp(
  String.raw`(?<month>[a-z]{3})[a-z]*\.?\s+(?<day>\d{1,2})(?:st|nd|rd|th)?,?\s+(?<year>\d{4})(?:,?\s+${TIME}\s*(?<half>[ap]m\b)?\s*${ZONE}?)?`,
  'i',
)

const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')

/** Hours ahead of universal time, which all other names are taken for. */
const ZONES: Record<string, number> = {
  jst: 9,
  kst: 9,
  est: -5,
  edt: -4,
  cst: -6,
  cdt: -5,
  mst: -7,
  mdt: -6,
  pst: -8,
  pdt: -7,
}

/** A date of a feed in ms since the epoch, or undefined for a text that is none. */
export const feedTime = (text: string) => timeIn(text, [ISO_8601, MONTH_FIRST, RFC_822])

/** The same as it was read when keys began to hold it: by fewer forms, and "GMT+0900" as "GMT". */
export const keyTime = (text: string) =>
  timeIn(text.replace(/(gmt|utc?)[+-]\d{2}:?\d{2}/i, '$1'), [ISO_8601, RFC_822])

function timeIn(text: string, forms: readonly RegExp[]): number | undefined {
  const parts = forms.map(form => form.exec(text.trim())?.groups).find(Boolean)
  if (!parts) return undefined
  const { minute = 0, second = 0, half, zone = 'utc' } = parts
  const hour = half ? (Number(parts.hour) % 12) + (/^p/i.test(half) ? 12 : 0) : (parts.hour ?? 0)
  const year = fullYear(parts.year!)
  const month = Number(parts.month) || MONTHS.indexOf(parts.month!.toLowerCase()) + 1
  const day = Number(parts.day)
  // Software that knows no date writes "0000-00-00", the first day of the year 1, or the moment from
  // which computers count.
  if (year < 1900 || month < 1 || month > 12 || day < 1 || day > 31) return undefined
  const seconds = (Number(hour) * 60 + Number(minute) - aheadMinutes(zone)) * 60 + Number(second)
  return Date.UTC(year, month - 1, day) + Math.round(seconds * 1000) || undefined
}

const fullYear = (digits: string) =>
  digits.length === 4 ? Number(digits) : Number(digits) + (Number(digits) < 70 ? 2000 : 1900)

function aheadMinutes(zone: string): number {
  const [, sign, hours, minutes] = /([+-])(\d{2}):?(\d{2})$/.exec(zone) ?? []
  if (!sign) return (ZONES[zone.toLowerCase()] ?? 0) * 60
  return (Number(hours) * 60 + Number(minutes)) * (sign === '-' ? -1 : 1)
}
