import { expect, it } from 'vitest'
import { createHttpFetch } from '@/platform/http/exchange'
import { relayFeed } from './relay'

const ADDRESS = 'https://podcast.example/feed.xml'

it.each([
  ['a feed without its final URL', { 'content-type': 'application/xml' }, ADDRESS],
  ['a feed declared as a web page', { 'x-feed-url': `${ADDRESS}?2` }, `${ADDRESS}?2`],
  ['a captive portal', { 'content-type': 'text/html; charset=utf-8' }, undefined],
])('distinguishes %s from other responses', async (_, headers, finalUrl) => {
  const fetch = createHttpFetch(async url => {
    const { body, status, headers: all } = new Response('<rss/>', { headers })
    return { url, status, headers: all, body }
  })
  const reply = await relayFeed({ fetch, token: async () => 'token' }, ADDRESS)
  expect(reply?.finalUrl).toBe(finalUrl)
})
