// Protocol of the feed relay: the app's server fetches feeds that the phone can't reach.

/**
 * Accepts a POST with a `RelayRequest` as JSON. Responds with status 200 or 304 if it could fetch
 * the feed.
 */
export const FEED_RELAY_PATH = '/feed/v1/fetch'

export type RelayRequest = { token: string; url: string; etag?: string; lastModified?: string }

/** Response headers with what the feed's own server returned. */
export const FEED_URL_HEADER = 'X-Feed-Url'
export const FEED_ETAG_HEADER = 'X-Feed-Etag'
export const FEED_LAST_MODIFIED_HEADER = 'X-Feed-Last-Modified'
export const FEED_CONTENT_TYPE_HEADER = 'X-Feed-Content-Type'

/** The Accept header for feeds. Some servers refuse requests without one. */
export const FEED_ACCEPT =
  'application/rss+xml, application/atom+xml, application/xml, text/xml, */*'
