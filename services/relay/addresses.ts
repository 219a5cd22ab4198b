import type { LookupAddress } from 'node:dns'
import { isIP, type LookupFunction } from 'node:net'
import os from 'node:os'
import ipaddr from 'ipaddr.js'
import { readNetworks } from '../visitors'
import { RelayError } from './relay-error'

/** All addresses of a host name, as `dns.promises.lookup` finds them with `all`. */
export type Resolve = (hostname: string) => Promise<LookupAddress[]>

/** Everything outside of it is special: local, translated, reserved or not given out yet. */
const GLOBAL_IPV6 = ipaddr.IPv6.parseCIDR('2000::/3')

export function isPublicAddress(address: string) {
  const parsed = ipaddr.process(address)
  if (parsed.range() !== 'unicast' || isNear(parsed)) return false
  return parsed instanceof ipaddr.IPv4 || parsed.match(GLOBAL_IPV6)
}

/**
 * This machine, and with IPv6 its neighbours, can have addresses of the internet. A firewall keeps
 * strangers from them, but not this host.
 */
function isNear(address: ipaddr.IPv4 | ipaddr.IPv6) {
  const own = Object.values(os.networkInterfaces()).flatMap(all => all ?? [])
  const near = own.map(({ family, address, cidr }) => (family === 'IPv6' && cidr ? cidr : address))
  return readNetworks(near)!.check(address.toString(), address.kind())
}

/** Refuses an address written out in the URL, for which the connection asks no `lookup`. */
export function checkLiteral(url: URL) {
  const host = url.hostname.replace(/^\[|\]$/g, '')
  if (isIP(host) && !isPublicAddress(host))
    throw new RelayError('forbidden', `${host} is not a public address`)
}

/**
 * Looks a name up for a connection and gives it the allowed addresses only. The connection uses
 * exactly these, so a name can't point elsewhere between the check and the use.
 */
export function checkedLookup(
  resolve: Resolve,
  isAllowed: (address: string) => boolean,
): LookupFunction {
  return (hostname, options, callback) => {
    resolve(hostname).then(
      all => {
        const open = all.filter(({ address }) => isAllowed(address))
        const [first] = open
        if (!first) callback(new RelayError('forbidden', `${hostname} is in a private network`), [])
        else if (options.all) callback(null, open)
        else callback(null, first.address, first.family)
      },
      error => callback(error, []),
    )
  }
}
