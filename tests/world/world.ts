// Fakes the outside world in tests. The relay sends it all requests to hosts that end in ".example"
// or are in `TEST_SITES`, so tests use the same https addresses as users. Each file here fakes one or
// more sites. Add new ones to that list.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { articles } from './articles'
import { books } from './books'
import { chat } from './chat'
import { counting } from './counting'
import { echo } from './echo'
import { explainer } from './explainer'
import { faults } from './faults'
import { featured } from './featured'
import { mailbox } from './mailbox'
import { pages } from './pages'
import { phrases } from './phrases'
import { pictures } from './pictures'
import { podcastDirectory } from './podcast-directory'
import { podcasts } from './podcasts'
import { radio } from './radio'
import { redirects } from './redirects'
import { speechModels } from './speech-models'
import { studio } from './studio'
import { echoTranslator } from './translator'
import { videoSite } from './video-site'

export type Handler = (request: IncomingMessage, response: ServerResponse, url: URL) => void

/** Functions that respond, by host and path of the address, such as "podcast.example/feed.xml". */
export type Sites = Record<string, Handler>

/** The sites of the unit tests and the browser tests. */
const TEST_SITES: Sites = {
  ...articles,
  ...books,
  ...chat,
  ...counting,
  ...echo,
  ...explainer,
  ...faults,
  ...featured,
  ...mailbox,
  ...pages,
  ...phrases,
  ...pictures,
  ...podcastDirectory,
  ...podcasts,
  ...radio,
  ...redirects,
  ...speechModels,
  ...studio,
  ...echoTranslator,
  ...videoSite,
}

export async function startWorld(sites = TEST_SITES) {
  const server = createServer((request, response) => {
    const url = new URL(request.url ?? '/', `https://${request.headers.host}`)
    const handler = sites[url.host + url.pathname]
    if (handler) handler(request, response, url)
    else response.writeHead(404).end(`Nothing at ${url.href}`)
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const serverUrl = new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  const hosts = Object.keys(sites).map(address => address.split('/')[0]!)
  return {
    /** For the relay: maps all these hosts to this server. */
    standIns: new Map(['example', ...hosts].map(host => [host, serverUrl])),
    close: () =>
      new Promise<void>(resolve => {
        server.close(() => resolve())
        server.closeAllConnections()
      }),
  }
}
