import { text } from 'node:stream/consumers'
import type { Answer, Corner } from './world'

/** Tells what reached it. */
const tell: Answer = async (request, response) => {
  const { method, headers } = request
  response.writeHead(200, {
    'content-type': 'application/json',
    'x-far': 'kept',
    // What a far server must not be able to do to the origin that relays it.
    'set-cookie': 'far=1',
    'clear-site-data': '"*"',
    refresh: '0; url=https://news.example/',
  })
  response.end(JSON.stringify({ method, headers, body: await text(request) }))
}

export const echo: Corner = {
  'echo.example/': tell,
  'moved.example/echo': tell,
}
