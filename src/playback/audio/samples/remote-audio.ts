import { createHttpFetch } from '@/platform/http/exchange'

type RemoteFile = {
  bytes: Uint8Array
  status?: number
  /** Ignores the requested range. */
  ignoresRange?: boolean
  /** Breaks off after this many bytes. */
  sentBytes?: number
  /** Final URL, after a redirect. */
  url?: string
  etag?: string
  type?: string
  hidesSize?: boolean
}

/** Files on simulated servers for podcast audio, by URL. */
export const remoteFiles = new Map<string, RemoteFile>()

/** Requests to those servers: "path bytes=0-0", or only the path. */
export const requests: string[] = []

/** Replaces the platform's `http`. */
export const http = {
  fetch: createHttpFetch(async (url, { headers }) => {
    const range = headers?.range
    requests.push([new URL(url).pathname, range].filter(Boolean).join(' '))
    const file = remoteFiles.get(url)
    if (!file) throw new TypeError('fetch failed')
    const {
      bytes,
      status,
      ignoresRange,
      sentBytes,
      url: finalUrl = url,
      etag,
      type,
      hidesSize,
    } = file
    const ifRange = headers?.['if-range']
    const givesPart = !ignoresRange && (ifRange === undefined || ifRange === etag)
    const [, from, last] = (givesPart && /^bytes=(\d+)-(\d+)$/.exec(range ?? '')) || []
    const part = from ? bytes.subarray(Number(from), Number(last) + 1) : bytes
    const isPast = from && Number(from) >= bytes.length
    return {
      status: status ?? (isPast ? 416 : from ? 206 : 200),
      headers: new Headers({
        'content-length': `${part.length}`,
        ...(from && { 'content-range': `bytes ${from}-${last}/${hidesSize ? '*' : bytes.length}` }),
        ...(etag && { etag }),
        ...(type && { 'content-type': type }),
      }),
      url: finalUrl,
      body: new Blob([part.slice(0, sentBytes)]).stream(),
    }
  }),
}
