import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

/** Answers the request and returns true, or leaves it to the next route. */
export type Route = (
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) => boolean | Promise<boolean>

export type RunningHost = { port: number; close(): Promise<void> }

export function startHost(options: {
  port: number
  address: string
  routes: readonly Route[]
}): Promise<RunningHost> {
  const server = createServer(async (request, response) => {
    const url = new URL(request.url ?? '/', 'http://host')
    try {
      for (const route of options.routes) if (await route(request, response, url)) return
      response.writeHead(404).end()
    } catch (error) {
      console.error(`${request.method} ${url.pathname} failed:`, error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  })
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    server.listen(options.port, options.address, () => {
      resolve({
        port: (server.address() as AddressInfo).port,
        close: () =>
          new Promise(done => {
            server.close(() => done())
            server.closeAllConnections()
          }),
      })
    })
  })
}
