import { lookup } from 'node:dns/promises'
import { afterAll, vi } from 'vitest'
import { feedRelay } from '../../services/feeds/feed-relay'
import { startHost } from '../../services/host'
import { relay } from '../../services/relay/relay'
import { startWorld } from './world'

/** The one that the app's server takes for that of a signed-in user. */
export const GOOD_TOKEN = 'good'

/**
 * For all unit tests of a file: the app's own HTTP client reaches the world through the services
 * host, as it does in the browser. What it can't reach is up to the test.
 */
export async function connectToWorld() {
  const world = await startWorld()
  const reach = {
    resolve: (hostname: string) => lookup(hostname, { all: true }),
    privateHosts: [],
    standIns: world.standIns,
    connectMs: 2000,
    answerMs: 2000,
    idleMs: 2000,
    maxBytes: 40_000_000,
  }
  const host = await startHost({
    port: 0,
    address: '127.0.0.1',
    names: ['localhost'],
    routes: [
      relay({ ...reach, isFromPage: () => true }),
      feedRelay({ ...reach, isSignedIn: async token => token === GOOD_TOKEN }),
    ],
  })
  const network = {
    /** What stands in addresses that can't be reached from here, though the app's server can. */
    blocked: new Set<string>(),
    isDown: false,
    /** The statuses and addresses of all answers since the test last emptied it. */
    log: [] as string[],
  }
  afterAll(async () => {
    vi.unstubAllGlobals()
    await host.close()
    await world.close()
  })
  const { fetch } = globalThis
  const origin = `http://127.0.0.1:${host.port}`
  vi.stubGlobal('location', new URL(origin))
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const url = new URL(address, origin)
    const far = url.searchParams.get('url')
    const isBlocked = [...network.blocked].some(part => far?.includes(part))
    if (network.isDown || isBlocked) throw new TypeError('fetch failed')
    const answer = await fetch(url, init)
    network.log.push(`${answer.status} ${far ?? url.pathname}`)
    return answer
  })
  return network
}
