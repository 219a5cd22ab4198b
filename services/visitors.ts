import type { IncomingMessage } from 'node:http'
import { isIP } from 'node:net'

/**
 * Whether the request was meant for this host. A foreign page can let a name of its own point
 * to this machine and so count as the same origin; an address in figures can't be bent so.
 */
export function isMeantForUs(hostHeader: string | undefined, ownNames: readonly string[]) {
  if (hostHeader === undefined || !URL.canParse(`http://${hostHeader}`)) return false
  const { hostname } = new URL(`http://${hostHeader}`)
  return isIP(hostname.replace(/^\[|\]$/g, '')) !== 0 || ownNames.includes(hostname)
}

/** Whether a page of another site, or a link typed or followed from outside, sent the request. */
export function isFromOutside({ headers }: IncomingMessage) {
  const site = headers['sec-fetch-site']
  if (site !== undefined) return site !== 'same-origin'
  // Browsers leave that header out when the page came over plain http from another machine.
  return headers.origin !== undefined && headers.origin !== `http://${headers.host}`
}
