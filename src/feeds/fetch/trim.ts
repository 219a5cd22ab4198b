import { entrySpans, type Span } from '../parse/entry-spans'
import { feedTime } from '../parse/feed-time'
import { fullAddress } from '../parse/web-address'

/** How many entries of a feed are parsed at once, each time it is fetched and for each older page. */
export const PARSE_LATEST = 50

/** A feed that is at most this many times longer than asked for is left whole. */
const SLACK = 1.5

const DATES = ['pubDate', 'published', 'updated', 'dc:date'].map(
  name => new RegExp(`<${name}(?:\\s[^>]*)?>([^<]*)</${name}>`, 'i'),
)

/** How many entries the text of a feed holds. It finds none in a JSON Feed. */
export const countFeedItems = (text: string): number => entrySpans(text).length

/** The feed with only the newest `keep` of its entries, if it has many more. */
export function trimFeedXml(text: string, keep: number): string {
  const { entries, feedWith } = takeApart(text)
  return entries.length > Math.floor(keep * SLACK) ? feedWith(entries.slice(0, keep)) : text
}

/** The entries of a feed, the newest first, and what makes a feed of some of them again. */
export function takeApart(text: string) {
  const spans = entrySpans(text)
  const textOf = ({ start, end }: Span) => text.slice(start, end)
  const [first, last] = [spans[0], spans.at(-1)]
  const timeAt = (span: Span | undefined) => span && timeOfEntry(textOf(span))
  const isOldestFirst = (timeAt(last) ?? -Infinity) > (timeAt(first) ?? Infinity)
  return {
    entries: isOldestFirst ? [...spans].reverse() : spans,
    textOf,
    /** They stand in the order of the document, and all that is around them stays. */
    feedWith(kept: readonly Span[]): string {
      const entries = [...kept].sort((a, b) => a.start - b.start).map(textOf)
      return text.slice(0, first?.start) + entries.join('') + text.slice(last?.end ?? text.length)
    },
  }
}

export function timeOfEntry(entry: string): number | undefined {
  for (const date of DATES) {
    const time = feedTime(date.exec(entry)?.[1] ?? '')
    if (time !== undefined) return time
  }
  return undefined
}

/** The address to which the feed says it has moved. */
export function newFeedUrlOf(text: string): string | undefined {
  const [, url] = /<itunes:new-feed-url>\s*([^<\s]+)\s*<\/itunes:new-feed-url>/i.exec(text) ?? []
  return fullAddress(url)
}
