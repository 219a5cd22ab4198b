import { once } from 'node:events'
import type { IncomingMessage, ServerResponse } from 'node:http'
import {
  FAILURE_HEADER,
  FAR_HEADER,
  FINAL_URL_HEADER,
  RELAY_PATH,
} from '@/platform/http/relay-protocol'
import type { Route } from '../host'
import { readBody } from '../read-body'
import { isFromOutside } from '../visitors'
import { askFarServer, type FarAnswer, type FarRequest, type Reach, readFarUrl } from './far-server'
import { RelayError, relayError } from './relay-error'

export type RelayOptions = Reach & {
  /** How long an answer's body may bring nothing. */
  idleMs: number
  /** The longest body of an answer. */
  maxBytes: number
  /** Whether it was the app's own page that sent the request. */
  isFromPage(request: IncomingMessage): boolean
}

/** Requests are kept in memory, since a redirect may ask for them again. */
const MAX_REQUEST_BYTES = 64 * 1024 * 1024

/** What a media element sets by itself; all else that travels is set by the app. */
const MEDIA_HEADERS = ['range', 'if-range', 'user-agent']

/**
 * What the browser must know to read a body or to play it, and all that the app asks for. Some
 * servers say far more than a server in front of this one lets through: nginx takes 4 kB.
 */
const BODY_HEADERS = [
  'content-type',
  'content-length',
  'content-encoding',
  'content-range',
  'accept-ranges',
  'etag',
  'last-modified',
]

/** These belong to one connection. */
const NOT_SENT = ['connection', 'keep-alive', 'transfer-encoding', 'upgrade']

/** Whatever comes back is data: opened as a page it may do nothing in the app's name. */
export const AS_DATA = {
  'cache-control': 'no-store',
  'content-security-policy': "sandbox; default-src 'none'",
  'cross-origin-resource-policy': 'same-origin',
  'x-content-type-options': 'nosniff',
}

/** Fetches for the app's page what its browser wouldn't let it read. */
export function relay(options: RelayOptions): Route {
  return async (request, response, url) => {
    if (url.pathname !== RELAY_PATH) return false
    const gone = new AbortController()
    response.once('close', () => gone.abort())
    try {
      if (isFromOutside(request) || !options.isFromPage(request))
        throw new RelayError('forbidden', 'Only pages of the app may use the relay')
      const answer = await askFarServer(
        await readRequest(request, response, url),
        options,
        gone.signal,
      )
      writeHead(response, answer, request.headers['sec-fetch-dest'] === 'image')
      await passBody(answer.message, response, options, gone.signal)
    } catch (error) {
      const { failure, message } = relayError(error)
      if (response.headersSent) breakOff(response)
      else response.writeHead(502, { ...AS_DATA, [FAILURE_HEADER]: failure }).end(message)
    }
    return true
  }
}

async function readRequest(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<FarRequest> {
  const headers: Record<string, string> = { accept: '*/*' }
  for (const name of MEDIA_HEADERS) {
    const value = request.headers[name]
    if (typeof value === 'string') headers[name] = value
  }
  for (const [name, value] of Object.entries(request.headers)) {
    const farName = name.startsWith(FAR_HEADER) ? name.slice(FAR_HEADER.length) : ''
    if (farName !== '' && typeof value === 'string' && !NOT_SENT.includes(farName))
      headers[farName] = value
  }
  // The browser unpacks the body. It couldn't unpack a part of one.
  const packings = headers.range === undefined ? request.headers['accept-encoding'] : undefined
  headers['accept-encoding'] = String(packings ?? 'identity')

  const body = await readBody(request, response, MAX_REQUEST_BYTES)
  if (!body) throw new RelayError('tooBig', 'The request is too big')
  return {
    method: request.method ?? 'GET',
    url: readFarUrl(url.searchParams.get('url') ?? ''),
    headers,
    body,
  }
}

/** Pages show the same pictures again and again. */
const PICTURES_ARE_KEPT = 'private, max-age=86400'

function writeHead(response: ServerResponse, { url, message }: FarAnswer, isPicture: boolean) {
  // Old servers give both; then only the first counts.
  if (message.headers['transfer-encoding']) delete message.headers['content-length']
  const headers: Record<string, string> = { ...AS_DATA, [FINAL_URL_HEADER]: url.href }
  if (isPicture && message.statusCode === 200)
    headers['cache-control'] = message.headers['cache-control'] ?? PICTURES_ARE_KEPT
  for (const name of BODY_HEADERS) {
    const value = message.headers[name]
    if (typeof value === 'string') headers[name] = headers[FAR_HEADER + name] = value
  }
  // The app's pages run the scripts of their own site, and far ones are none of them.
  if (/(java|ecma|j|live)script/i.test(headers['content-type'] ?? ''))
    headers['content-type'] = 'text/plain'
  response.writeHead(message.statusCode ?? 200, headers)
  // The page learns of the answer before the first byte of its body.
  response.flushHeaders()
}

/** Once a body has begun, a cut connection is the only way to say that it isn't whole. */
export function breakOff(response: ServerResponse) {
  // In HTTP/1.0, which nginx speaks to this host, a mere end is that of a whole body.
  if (response.req.httpVersion === '1.0') response.socket?.resetAndDestroy()
  else response.destroy()
}

/** Silence counts against the far server only while it is waited for, not while the app is. */
export async function passBody(
  message: IncomingMessage,
  response: ServerResponse,
  { idleMs, maxBytes }: Pick<RelayOptions, 'idleMs' | 'maxBytes'>,
  gone: AbortSignal,
) {
  const giveUp = () => message.destroy(new RelayError('timeout', 'The body stopped coming'))
  let silence = setTimeout(giveUp, idleMs)
  let length = 0
  try {
    for await (const chunk of message) {
      clearTimeout(silence)
      length += chunk.length
      if (length > maxBytes) throw new RelayError('tooBig', `More than ${maxBytes} bytes`)
      if (!response.write(chunk)) await once(response, 'drain', { signal: gone })
      silence = setTimeout(giveUp, idleMs)
    }
    response.end()
  } finally {
    clearTimeout(silence)
  }
}
