// Requests to the outside world, equal on phone and browser. The shapes are those of the
// standard fetch, so that a test can hand in a fetch of its own.

export type HttpInit = {
  method?: 'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  headers?: Record<string, string>
  body?: string | Uint8Array
  signal?: AbortSignal
  /** Covers the whole exchange: connecting, the headers and the last byte of the body. */
  timeoutMs?: number
}

export type HttpResponse = {
  status: number
  /** Status 200 to 299. */
  ok: boolean
  /** Without `content-length` when the body travelled packed. */
  headers: Headers
  /** The address that answered, after all redirects. */
  url: string
  body: ReadableStream<Uint8Array> | null
  text(): Promise<string>
  json(): Promise<unknown>
  bytes(): Promise<Uint8Array>
}

/**
 * Rejects with an error named "TimeoutError" when `timeoutMs` ran out, "AbortError" when the
 * caller's signal fired, and "NetworkError" when the server could not be reached. Any status
 * is an answer, never a rejection.
 */
export type HttpFetch = (url: string, init?: HttpInit) => Promise<HttpResponse>

export type Http = {
  fetch: HttpFetch
  /** The address under which a media element plays this remote file. */
  mediaUrl(url: string): string
}
