// What the app and its server agree on: the server fetches a feed that the phone can't reach.

/** Takes a POST of `RelayRequest` as JSON and answers with status 200 or 304 once it got the feed. */
export const FEED_RELAY_PATH = '/feed/v1/fetch'

export type RelayRequest = { token: string; url: string; etag?: string; lastModified?: string }

/** In the answer: what the feed's own server said. */
export const FEED_URL_HEADER = 'X-Feed-Url'
export const FEED_ETAG_HEADER = 'X-Feed-Etag'
export const FEED_LAST_MODIFIED_HEADER = 'X-Feed-Last-Modified'
export const FEED_CONTENT_TYPE_HEADER = 'X-Feed-Content-Type'

/** What either of them asks feed servers for. Some refuse requests that leave this out. */
export const FEED_ACCEPT =
  'application/rss+xml, application/atom+xml, application/xml, text/xml, */*'
