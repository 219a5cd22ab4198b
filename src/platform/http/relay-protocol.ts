// Protocol between the browser's HTTP client and the relay of the services host.

/**
 * `/relay?url=…` forwards the request to that URL, with its method and body. It requires the cookie
 * that was set with the app's page.
 */
export const RELAY_PATH = '/relay'

/**
 * Prefix for the upstream server's headers, in both directions. It keeps the browser from refusing
 * a header (user-agent), adding one (cookie) or acting on one (set-cookie).
 */
export const UPSTREAM_HEADER = 'far-'

/** Response header: the final URL, after all redirects. */
export const FINAL_URL_HEADER = 'relay-final-url'

/** Response header: why the upstream server gave no response. Contains a `RelayFailure`. */
export const FAILURE_HEADER = 'relay-failure'

export type RelayFailure =
  /** The URL is invalid, or neither http nor https. */
  | 'badAddress'
  /** The URL leads into a private network, or the request came from another site's page. */
  | 'forbidden'
  | 'noSuchHost'
  | 'unreachable'
  /** There is no encrypted connection, or none that can be trusted. */
  | 'insecure'
  | 'timeout'
  | 'tooManyRedirects'
  /** The response isn't HTTP. */
  | 'badAnswer'
  | 'tooBig'
