import { text } from 'node:stream/consumers'
import type { Handler, Sites } from './world'

/** Returns the request as JSON. */
const echoRequest: Handler = async (request, response) => {
  const { method, headers } = request
  response.writeHead(200, {
    'content-type': 'application/json',
    'x-far': 'kept',
    // Headers with which an upstream server must not affect the origin that relays it.
    'set-cookie': 'far=1',
    'clear-site-data': '"*"',
    refresh: '0; url=https://news.example/',
  })
  response.end(JSON.stringify({ method, headers, body: await text(request) }))
}

export const echo: Sites = {
  'echo.example/': echoRequest,
  'moved.example/echo': echoRequest,
}
