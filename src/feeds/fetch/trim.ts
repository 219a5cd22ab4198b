import { entrySpans, type Span } from '../parse/entry-spans'
import { feedTime } from '../parse/feed-time'
import { webAddress } from '../parse/web-address'

/** How many entries of a feed are parsed at once, each time it is fetched and for each older page. */
export const PARSE_LATEST = 50

/** A feed that is at most this many times longer than asked for is left whole. */
const SLACK = 1.5

const DATES = ['pubDate', 'published', 'updated', 'dc:date'].map(
  name => new RegExp(`<${name}(?:\\s[^>]*)?>([^<]*)</${name}>`, 'i'),
)

/** How many entries the text of a feed holds. It finds none in a JSON Feed. */
export const countFeedItems = (text: string): number => entrySpans(text).length

/**
 * The feed with `keep` of its entries, counted from the newest on, after leaving out the `offset`
 * newest. All that stands around the entries stays.
 */
export function trimFeedXml(text: string, keep: number, offset = 0): string {
  const spans = keep > 0 ? entrySpans(text) : []
  const [first, last] = [spans[0], spans.at(-1)]
  if (!first || !last || (offset === 0 && spans.length <= Math.floor(keep * SLACK))) return text

  const timeAt = ({ start, end }: Span) => timeOfEntry(text.slice(start, end))
  const isOldestFirst = (timeAt(last) ?? -Infinity) > (timeAt(first) ?? Infinity)
  const end = Math.max(0, spans.length - offset)
  const kept = isOldestFirst
    ? spans.slice(Math.max(0, end - keep), end)
    : spans.slice(offset, offset + keep)
  const entries = kept.map(({ start, end }) => text.slice(start, end))
  return text.slice(0, first.start) + entries.join('') + text.slice(last.end)
}

function timeOfEntry(entry: string): number | undefined {
  for (const date of DATES) {
    const time = feedTime(date.exec(entry)?.[1] ?? '')
    if (time !== undefined) return time
  }
  return undefined
}

/** The address to which the feed says it has moved. */
export function newFeedUrlOf(text: string): string | undefined {
  const [, url] = /<itunes:new-feed-url>\s*([^<\s]+)\s*<\/itunes:new-feed-url>/i.exec(text) ?? []
  return webAddress(url?.replaceAll('&amp;', '&'))
}
