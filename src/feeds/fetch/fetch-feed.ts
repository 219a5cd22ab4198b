import { feedUrlKey } from '@/core/db/keys'
import { type ParsedFeed, UNTITLED } from '@/core/db/parsed-feed'
import type { FetchedText, GetTextOptions } from '@/core/net/get-text'
import { logReason } from '@/core/net/net-error'
import { feedChannelId } from '@/youtube/addresses'
import { feedParser } from '../parse/feed-parser'
import { getFeedText } from './get-feed-text'
import type { Validators } from './relay'
import { countFeedItems, newFeedUrlOf, PARSE_LATEST, trimFeedXml } from './trim'
import { youtubeChannelFeed } from './youtube'

/** A feed says that it has moved, if at all, in its first characters. */
const HEAD_LENGTH = 20_000

export type FeedFetchResult = {
  /** With the newest of its items only, when there are many. */
  feed: ParsedFeed
  /** The address that answered, after all redirects. */
  finalUrl: string
  /** The address to which the feed says it has moved. */
  newFeedUrl?: string
  /** For the next fetch, which then gets "unchanged" when nothing is new. */
  meta: Validators
  /** The whole text; empty for a channel that was read from its page. */
  raw: string
  /** How many items the whole feed has. */
  total: number
}

/** What came back is no feed. */
export class ParseError extends Error {
  override name = 'ParseError'
  readonly kind = 'notFeed'

  constructor(url: string) {
    super(`notFeed ${url}`)
  }
}

/** Fails with a `NetError` or a `ParseError`. */
export async function fetchFeed(
  address: string,
  options: GetTextOptions = {},
): Promise<FeedFetchResult | 'unchanged'> {
  const channelId = feedChannelId(address)
  try {
    let fetched = await getFeedText(address, options)
    // The old address gave the validators, and whoever answers now must not judge by them: the app
    // would never learn that the feed has moved.
    const isElsewhere = feedUrlKey(fetched.finalUrl) !== feedUrlKey(address)
    if (fetched.status === 304 && isElsewhere)
      fetched = await getFeedText(address, { ...options, etag: null, lastModified: null })
    return fetched.status === 304 ? 'unchanged' : await readFetched(fetched)
  } catch (error) {
    const feed = channelId && (await channelFeed(channelId))
    if (!feed) throw error
    return { feed, finalUrl: address, meta: {}, raw: '', total: feed.items.length }
  }
}

const channelFeed = (channelId: string) =>
  youtubeChannelFeed(channelId).catch(error => {
    console.warn('[Tavolin] YouTube 频道 RSS 和后备都没拿到：', channelId, logReason(error))
    return null
  })

/** Throws a `ParseError` for a text that is no feed. */
export async function readFetched({
  text,
  finalUrl,
  etag,
  lastModified,
}: FetchedText): Promise<FeedFetchResult> {
  const feed = await parseFeedText(trimFeedXml(text, PARSE_LATEST), finalUrl)
  // A JSON Feed is parsed whole, and its items can't be counted otherwise.
  const total = countFeedItems(text) || feed.items.length
  return {
    feed: { ...feed, total },
    finalUrl,
    newFeedUrl: newFeedUrlOf(text.slice(0, HEAD_LENGTH)),
    meta: { etag, lastModified },
    raw: text,
    total,
  }
}

export async function parseFeedText(text: string, address: string): Promise<ParsedFeed> {
  const feed = await readFeed(text, address)
  if (!feed || (feed.title === UNTITLED && feed.items.length === 0)) throw new ParseError(address)
  return feed
}

async function readFeed(text: string, address: string): Promise<ParsedFeed | null> {
  const parseFeed = await feedParser.come
  try {
    return parseFeed(text, address)
  } catch {
    return null
  }
}
