import { gzipSync } from 'node:zlib'
import { file } from './file'
import type { Sites } from './world'

export const pages: Sites = {
  'news.example/harbour': file('article.html', 'text/html; charset=utf-8'),
  /** Encoded in Shift_JIS, which only the page itself declares. */
  'news.example/old-page': file('old-page.shift-jis', 'text/html'),

  'news.example/script.js': (_request, response) => {
    response.writeHead(200, { 'content-type': 'application/x-javascript' })
    response.end("document.title = 'ran'")
  },

  /** Links to two feeds, of which the first is gone. */
  'news.example/': (_request, response) => {
    const link = (href: string) =>
      `<link rel="alternate" type="application/rss+xml" href="${href}">`
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
    response.end(link('/gone') + link('https://podcast.example/feed.xml'))
  },

  'news.example/packed': (_request, response) => {
    const body = gzipSync('包みの中の文字')
    response.writeHead(200, {
      'content-type': 'text/plain; charset=utf-8',
      'content-encoding': 'gzip',
      'content-length': body.length,
    })
    response.end(body)
  },
}
