import { expect, it } from 'vitest'
import { createHttpFetch } from '@/platform/http/exchange'
import { relayFeed } from './relay'

const ADDRESS = 'https://podcast.example/feed.xml'

it.each([
  ['a feed without its final address', { 'content-type': 'application/xml' }, ADDRESS],
  ['a feed that its server calls a page', { 'x-feed-url': `${ADDRESS}?2` }, `${ADDRESS}?2`],
  ['the login page of a network', { 'content-type': 'text/html; charset=utf-8' }, undefined],
])('tells %s from what else may answer', async (_, headers, finalUrl) => {
  const fetch = createHttpFetch(async url => {
    const { body, status, headers: all } = new Response('<rss/>', { headers })
    return { url, status, headers: all, body }
  })
  const reply = await relayFeed({ fetch, token: async () => 'token' }, ADDRESS)
  expect(reply?.finalUrl).toBe(finalUrl)
})
