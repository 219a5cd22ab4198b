import type { Corner } from './world'

export const redirects: Corner = {
  /** To any address: `?url=…`, with another status than 302: `&status=…`. */
  'moved.example/to': (_request, response, url) => {
    // Each byte of UTF-8 as it is.
    const location = Buffer.from(url.searchParams.get('url') ?? '/').toString('latin1')
    response.writeHead(Number(url.searchParams.get('status') ?? 302), { location }).end()
  },
  'moved.example/loop': (_request, response) => {
    response.writeHead(302, { location: '/loop' }).end()
  },
  /** Counts `?left=…` down to the podcast's feed. */
  'moved.example/chain': (_request, response, url) => {
    const left = Number(url.searchParams.get('left'))
    const location = left > 1 ? `/chain?left=${left - 1}` : 'https://podcast.example/feed.xml'
    response.writeHead(301, { location }).end()
  },
}
