// HTTP requests, the same on Android and in browsers. The types follow the standard fetch, so that
// tests can pass in their own implementation.

export type HttpInit = {
  method?: 'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  headers?: Record<string, string>
  body?: string | Uint8Array
  signal?: AbortSignal
  /** Covers the whole exchange, from connecting to the last byte of the body. */
  timeoutMs?: number
}

export type HttpResponse = {
  status: number
  /** Status 200 to 299. */
  ok: boolean
  /** Without `content-length` if the body was compressed. */
  headers: Headers
  /** Final URL, after all redirects. */
  url: string
  body: ReadableStream<Uint8Array> | null
  text(): Promise<string>
  json(): Promise<unknown>
  bytes(): Promise<Uint8Array>
}

/**
 * Resolves with any HTTP status. Rejects with an error named "TimeoutError" after `timeoutMs`,
 * "AbortError" when the caller's signal fires, and "NetworkError" if the server can't be reached.
 */
export type HttpFetch = (url: string, init?: HttpInit) => Promise<HttpResponse>

export type Http = {
  fetch: HttpFetch
  /** Returns the URL from which a media element can play a remote file. */
  mediaUrl(url: string): string
}
