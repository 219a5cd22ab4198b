import {
  type AtomFeed,
  detectRssFeed,
  type JsonFeed,
  type RdfFeed,
  type RssFeed,
  parseFeed as read,
} from 'feedsmith'
import { type FeedItem, type ParsedFeed, UNTITLED } from '@/core/db/parsed-feed'
import { entrySpans } from './entry-spans'
import { dropReversedEpisodes } from './episode-numbers'
import { feedTime } from './feed-time'
import { htmlToText } from './html-to-text'
import { webAddress } from './web-address'

/** Reads RSS 2.0, Atom, RSS 1.0 and JSON Feed. Throws for a text that is none of them. */
export function parseFeed(text: string): ParsedFeed {
  const { format, feed } = readDocument(text)
  switch (format) {
    case 'rss':
      return fromRss(feed, text)
    case 'atom':
      return fromAtom(feed)
    case 'rdf':
      return fromRdf(feed)
    case 'json':
      return fromJson(feed)
  }
}

/** The parser uses nothing of a document type, but refuses the whole feed for some of them. */
const withoutDoctype = (text: string) =>
  text.replace(/<(!DOCTYPE[\s\S]*|[a-z])/i, rest =>
    rest.replace(/^<!DOCTYPE[^[>]*(\[[\s\S]*?\]\s*)?>/i, ''),
  )

/**
 * The people of RSS, whom the app doesn't name. The parser looks for a name and an address in them,
 * which takes it minutes for a text of nothing but brackets.
 */
const PEOPLE = /<(\/?)(author|managingeditor|webmaster)(?=[\s>])/gi

function readDocument(text: string) {
  let document = withoutDoctype(text)
  if (detectRssFeed(document)) document = document.replace(PEOPLE, '<$1unread')
  try {
    return read(document)
  } catch (error) {
    // A feed that breaks off, as when its server fails half-way, is good up to its last whole item.
    const end = entrySpans(document).at(-1)?.end
    if (end === undefined) throw error
    return read(document.slice(0, end))
  }
}

function fromRss(feed: RssFeed.Feed<string>, text: string): ParsedFeed {
  const items = dropReversedEpisodes((feed.items ?? []).map(fromRssItem))
  const thumbnails = thumbnailsIn(text)
  if (thumbnails.length === items.length)
    for (const [index, item] of items.entries()) item.imageUrl ??= thumbnails[index]
  return {
    kind: kindOf(items),
    title: titleOf(feed.title ?? feed.itunes?.subtitle),
    author: nameOf(feed.itunes?.author ?? feed.dc?.creators?.[0]),
    description: textOf(feed.description ?? feed.itunes?.summary),
    imageUrl: webAddress(feed.itunes?.image ?? feed.image?.url),
    siteUrl: webAddress(feed.link),
    language: feed.language ?? feed.dc?.languages?.[0],
    podcastGuid: feed.podcast?.guid,
    items,
  }
}

function fromRssItem({ itunes, ...item }: RssFeed.Item<string>): FeedItem {
  const notes = item.content?.encoded
  const blurb = item.description ?? itunes?.summary ?? itunes?.subtitle
  const body = textOf(notes)
  // Most podcast hosts write the same notes into both.
  const summary = blurb === notes ? body : textOf(blurb)
  const audio = item.enclosures?.find(({ url, type }) => isAudio(url, type))
  return {
    guid: item.guid?.value,
    title: titleOf(item.title ?? itunes?.title),
    summary: summary || body,
    body: body || undefined,
    link: webAddress(item.link),
    publishedAt: timeOf(item.pubDate ?? item.dc?.dates?.[0]),
    durationSec: amountOf(itunes?.duration),
    audioUrl: audio?.url,
    audioType: audio?.type,
    imageUrl: webAddress(itunes?.image),
    episode: amountOf(itunes?.episode),
    transcripts: (item.podcast?.transcripts ?? []).flatMap(({ url, type, language }) =>
      webAddress(url) && type ? [{ url: url!, type, language }] : [],
    ),
  }
}

/**
 * The picture of each item, where the feed has any. Some feeds write its address between the tags
 * of the element instead of into an attribute, and the parser passes that over.
 */
function thumbnailsIn(text: string): (string | undefined)[] {
  if (!text.includes('<media:thumbnail')) return []
  return entrySpans(text).map(({ start, end }) => {
    const [, attributes, content] = THUMBNAIL.exec(text.slice(start, end)) ?? []
    const [, , url = content?.trim()] = URL_ATTRIBUTE.exec(attributes ?? '') ?? []
    return webAddress(url?.replaceAll('&amp;', '&'))
  })
}
const THUMBNAIL = /<media:thumbnail\b([^>]*)>([^<]*)/
const URL_ATTRIBUTE = /\burl\s*=\s*(["'])(.*?)\1/

function fromAtom(feed: AtomFeed.Feed<string>): ParsedFeed {
  const items = (feed.entries ?? []).map(fromAtomEntry)
  const site =
    feed.links?.find(({ rel }) => rel === 'alternate') ?? feed.links?.find(({ rel }) => !rel)
  return {
    kind: feed.yt?.channelId ? 'youtube' : kindOf(items),
    title: titleOf(feed.title?.value),
    author: nameOf(feed.authors?.[0]?.name),
    description: textOf(feed.subtitle?.value),
    imageUrl: webAddress(feed.logo ?? feed.icon),
    siteUrl: webAddress(site?.href),
    items,
  }
}

function fromAtomEntry({ links = [], ...entry }: AtomFeed.Entry<string>): FeedItem {
  const body = textOf(entry.content?.value)
  const media = entry.media?.groups?.[0]
  const page = links.find(({ rel }) => !rel || rel === 'alternate') ?? links[0]
  const audio = links.find(({ rel, href, type }) => rel === 'enclosure' && isAudio(href, type))
  return {
    guid: entry.id,
    title: titleOf(entry.title?.value),
    summary: textOf(entry.summary?.value) || textOf(media?.description?.value) || body,
    body: body || undefined,
    link: webAddress(page?.href),
    publishedAt: timeOf(entry.published ?? entry.updated),
    audioUrl: audio?.href,
    audioType: audio?.type,
    imageUrl: webAddress(media?.thumbnails?.[0]?.url),
    transcripts: [],
  }
}

function fromRdf(feed: RdfFeed.Feed<string>): ParsedFeed {
  return {
    kind: 'site',
    title: titleOf(feed.title),
    author: nameOf(feed.dc?.creators?.[0]),
    description: textOf(feed.description),
    imageUrl: webAddress(feed.image?.url),
    siteUrl: webAddress(feed.link),
    language: feed.dc?.languages?.[0],
    items: (feed.items ?? []).map(item => ({
      guid: item.rdf?.about ?? item.link,
      title: titleOf(item.title),
      summary: textOf(item.description ?? item.content?.encoded),
      body: textOf(item.content?.encoded) || undefined,
      link: webAddress(item.link),
      publishedAt: timeOf(item.dc?.dates?.[0]),
      transcripts: [],
    })),
  }
}

function fromJson(feed: JsonFeed.Feed<string>): ParsedFeed {
  const items = (feed.items ?? []).map(fromJsonItem)
  return {
    kind: kindOf(items),
    title: titleOf(feed.title),
    author: nameOf(feed.authors?.[0]?.name),
    description: textOf(feed.description),
    imageUrl: webAddress(feed.icon),
    siteUrl: webAddress(feed.home_page_url),
    language: feed.language,
    items,
  }
}

function fromJsonItem(item: JsonFeed.Item<string>): FeedItem {
  const body = textOf(item.content_html ?? item.content_text)
  const audio = item.attachments?.find(({ url, mime_type }) => isAudio(url, mime_type))
  return {
    guid: item.id,
    title: titleOf(item.title),
    summary: textOf(item.summary) || body,
    body: body || undefined,
    link: webAddress(item.url),
    publishedAt: timeOf(item.date_published),
    durationSec: amountOf(audio?.duration_in_seconds),
    audioUrl: audio?.url,
    audioType: audio?.mime_type,
    imageUrl: webAddress(item.image),
    transcripts: [],
  }
}

/** Beyond it a number is a fault of the feed. The database could keep it, but not give it back. */
const MAX_AMOUNT = 1e12

const MAX_NAME = 200

const textOf = (html = '') => htmlToText(html)
const titleOf = (html?: string) => textOf(html) || UNTITLED
/** A name is one short line, whatever the feed writes into it. */
const nameOf = (html?: string) => textOf(html).replaceAll('\n', ' ').slice(0, MAX_NAME) || undefined
const timeOf = (date?: string) => (date === undefined ? undefined : feedTime(date))
const amountOf = (value = -1) => (value >= 0 && value <= MAX_AMOUNT ? value : undefined)
const kindOf = (items: FeedItem[]) => (items.some(item => item.audioUrl) ? 'podcast' : 'site')

const isAudio = (url?: string, type = '') =>
  webAddress(url) !== undefined &&
  (/^audio\//i.test(type) || /\.(mp3|m4a|aac|ogg|opus|wav)(\?|$)/i.test(url!))
