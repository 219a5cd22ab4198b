// Plays the outside world in tests. The relay asks it for every address whose host ends in
// ".example", so tests use the same https addresses as users. A corner is a table of such
// addresses, in a file of its own; add yours to the list below.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { echo } from './echo'
import { faults } from './faults'
import { pages } from './pages'
import { podcasts } from './podcasts'
import { redirects } from './redirects'

export type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => void

/** Host and path of an address, such as "podcast.example/feed.xml", and what it answers. */
export type Corner = Record<string, Answer>

const corners: Corner = { ...echo, ...faults, ...pages, ...podcasts, ...redirects }

export async function startWorld() {
  const server = createServer((request, response) => {
    const url = new URL(request.url ?? '/', `https://${request.headers.host}`)
    const answer = corners[url.host + url.pathname]
    if (answer) answer(request, response, url)
    else response.writeHead(404).end(`Nothing at ${url.href}`)
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return {
    /** For the relay: this server plays all hosts below "example". */
    standIns: new Map([
      ['example', new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)],
    ]),
    close: () =>
      new Promise<void>(resolve => {
        server.close(() => resolve())
        server.closeAllConnections()
      }),
  }
}
