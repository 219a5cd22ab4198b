import { type IncomingMessage, request as requestHttp } from 'node:http'
import { request as requestHttps } from 'node:https'
import { isOnHosts } from '@/core/net/host-names'
import { checkedLookup, checkLiteral, isPublicAddress, type Resolve } from './addresses'
import { RelayError } from './relay-error'

export type FarRequest = {
  method: string
  url: URL
  /** Names in lower case. */
  headers: Record<string, string>
  /** In pieces. */
  body: readonly Buffer[]
}

export type FarAnswer = { url: URL; message: IncomingMessage }

export type Reach = {
  resolve: Resolve
  /** Hosts that may be opened although they lie in a private network. */
  privateHosts: readonly string[]
  /** Servers that play a domain and everything below it, for tests. */
  standIns: ReadonlyMap<string, URL>
  connectMs: number
  /** From the connection to the answer's headers. */
  answerMs: number
}

/** As many as the phone's HTTP client follows. */
const MAX_REDIRECTS = 20

/** Sends the request and follows its redirects. */
export async function askFarServer(
  first: FarRequest,
  reach: Reach,
  signal: AbortSignal,
): Promise<FarAnswer> {
  let request = first
  for (let redirects = 0; ; redirects++) {
    const message = await send(request, reach, signal)
    const next = redirected(request, message)
    if (!next) return { url: request.url, message: withoutUnsendable(message) }
    message.destroy()
    if (redirects === MAX_REDIRECTS)
      throw new RelayError('tooManyRedirects', `${first.url.host} redirects without end`)
    request = next
  }
}

/** Characters that some servers send in a header, and Node doesn't. */
const UNSENDABLE = /[^\t -~\x80-\xff]/

function withoutUnsendable(message: IncomingMessage) {
  for (const [name, value] of Object.entries(message.headers))
    if (UNSENDABLE.test(String(value))) delete message.headers[name]
  return message
}

/**
 * A mail server skips the lines of a request that it doesn't know, and sends the mails in its body.
 * Browsers don't open its port either.
 */
const MAIL_PORT = '25'

/** Reads an address that may be opened: http or https, without name and password. */
export function readFarUrl(text: string, base?: URL): URL {
  const url = URL.canParse(text, base?.href) ? new URL(text, base) : null
  if (!url || !/^https?:$/.test(url.protocol) || url.port === MAIL_PORT)
    throw new RelayError('badAddress', 'Only http and https addresses can be opened')
  url.username = ''
  url.password = ''
  url.hash = ''
  return url
}

function redirected(request: FarRequest, { statusCode = 0, headers }: IncomingMessage) {
  if (![301, 302, 303, 307, 308].includes(statusCode) || headers.location === undefined) return null
  // Many servers write names of their pages as they are, and Node reads a header byte by byte.
  const location = Buffer.from(headers.location, 'latin1').toString()
  const next = {
    ...request,
    url: readFarUrl(location, request.url),
    headers: { ...request.headers },
  }
  if (next.url.origin !== request.url.origin) {
    delete next.headers.authorization
    delete next.headers.cookie
  }
  const repeats = [307, 308].includes(statusCode) || ['GET', 'HEAD'].includes(request.method)
  if (!repeats) {
    next.method = 'GET'
    next.body = []
    delete next.headers['content-type']
  }
  return next
}

function standInFor({ hostname }: URL, standIns: Reach['standIns']) {
  for (const [domain, server] of standIns) if (isOnHosts(hostname, [domain])) return server
  return null
}

function send({ method, url, headers, body }: FarRequest, reach: Reach, signal: AbortSignal) {
  const standIn = standInFor(url, reach.standIns)
  const isTrusted = standIn !== null || reach.privateHosts.includes(url.hostname)
  if (!isTrusted) checkLiteral(url)
  const target = standIn ? new URL(standIn.origin + url.pathname + url.search) : url
  const isEncrypted = target.protocol === 'https:'
  const length = body.reduce((sum, part) => sum + part.length, 0)
  return new Promise<IncomingMessage>((resolve, reject) => {
    const request = (isEncrypted ? requestHttps : requestHttp)(target, {
      method,
      headers: {
        ...headers,
        host: url.host,
        ...(length > 0 && { 'content-length': length }),
      },
      lookup: checkedLookup(reach.resolve, isTrusted ? () => true : isPublicAddress),
      agent: false,
      // Old servers have their own ideas of HTTP, which browsers and phones put up with. With one
      // answer on each connection, no other can be slipped in.
      insecureHTTPParser: true,
      signal,
    })
    const giveUp = (doing: string) =>
      request.destroy(new RelayError('timeout', `${url.host} took too long to ${doing}`))
    let timer = setTimeout(giveUp, reach.connectMs, 'connect')
    request.once('socket', socket => {
      socket.once(isEncrypted ? 'secureConnect' : 'connect', () => {
        clearTimeout(timer)
        timer = setTimeout(giveUp, reach.answerMs, 'answer')
      })
    })
    // "101" changes the protocol, which nobody here asked for, and no end follows it.
    const refuse = ({ socket }: IncomingMessage) => {
      socket.destroy()
      reject(new RelayError('badAnswer', `${url.host} wants to change the protocol`))
    }
    request.once('upgrade', refuse)
    request.once('response', message => {
      clearTimeout(timer)
      if (message.statusCode === 101) refuse(message)
      else resolve(message)
    })
    request.once('close', () => clearTimeout(timer))
    // Stays on after the answer has begun: a connection that breaks later is told by its body.
    request.on('error', reject)
    for (const part of body) request.write(part)
    request.end()
  })
}
