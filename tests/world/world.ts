// Fakes the outside world in tests. The relay sends it all requests to hosts that end in ".example"
// or are listed in a corner, so tests use the same https addresses as users. A corner is a table of
// such addresses, in a file of its own. Add new ones to the list below.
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

export type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => void

/**
 * Host and path of an address, such as "podcast.example/feed.xml", and the function that responds.
 */
export type Corner = Record<string, Answer>

/** Corners for the unit tests and the browser tests. */
const TESTS: Corner = {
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

export async function startWorld(corners = TESTS) {
  const server = createServer((request, response) => {
    const url = new URL(request.url ?? '/', `https://${request.headers.host}`)
    const answer = corners[url.host + url.pathname]
    if (answer) answer(request, response, url)
    else response.writeHead(404).end(`Nothing at ${url.href}`)
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const here = new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  const hosts = Object.keys(corners).map(address => address.split('/')[0]!)
  return {
    /** For the relay: maps all these hosts to this server. */
    standIns: new Map(['example', ...hosts].map(host => [host, here])),
    close: () =>
      new Promise<void>(resolve => {
        server.close(() => resolve())
        server.closeAllConnections()
      }),
  }
}
