// What the browser's HTTP client and the relay of the services host agree on.

/**
 * `/relay?url=…` fetches that address, with the method and the body of the request. The cookie that
 * came with the app's page lets it do so.
 */
export const RELAY_PATH = '/relay'

/**
 * The headers of the far exchange travel under this prefix in both directions. So the browser
 * can't refuse one (user-agent), add one of its own (cookie) or act on one (set-cookie).
 */
export const FAR_HEADER = 'far-'

/** In an answer: the address that answered, after all redirects. */
export const FINAL_URL_HEADER = 'relay-final-url'

/** In an answer: why the relay got none from the far server. Holds a `RelayFailure`. */
export const FAILURE_HEADER = 'relay-failure'

export type RelayFailure =
  /** The address can't be read, or is neither http nor https. */
  | 'badAddress'
  /** The address leads into a private network, or the request came from a foreign page. */
  | 'forbidden'
  | 'noSuchHost'
  | 'unreachable'
  /** No encrypted connection, or none that can be trusted. */
  | 'insecure'
  | 'timeout'
  | 'tooManyRedirects'
  /** What came back is not HTTP. */
  | 'badAnswer'
  | 'tooBig'
