import type { Sites } from './world'

export const redirects: Sites = {
  /** Redirects to `?url=…`. The status is 302, unless `&status=…` gives another. */
  'moved.example/to': (_request, response, url) => {
    // Sends the bytes of UTF-8 unescaped.
    const location = Buffer.from(url.searchParams.get('url') ?? '/').toString('latin1')
    response.writeHead(Number(url.searchParams.get('status') ?? 302), { location }).end()
  },
  'moved.example/loop': (_request, response) => {
    response.writeHead(302, { location: '/loop' }).end()
  },
  /** Redirects `?left=…` times, the last time to the podcast's feed. */
  'moved.example/chain': (_request, response, url) => {
    const left = Number(url.searchParams.get('left'))
    const location = left > 1 ? `/chain?left=${left - 1}` : 'https://podcast.example/feed.xml'
    response.writeHead(301, { location }).end()
  },
}
