import { fetch } from 'expo/fetch'
import { createHttpFetch } from './exchange'
import type { Http } from './types'

export const http: Http = {
  fetch: createHttpFetch(async (url, { method, headers, body }, signal) => {
    const answer = await fetch(url, {
      method,
      headers,
      body: body as BodyInit | undefined,
      signal,
      credentials: 'omit',
    })
    return {
      status: answer.status,
      headers: answer.headers,
      url: answer.url.replace(/#.*/, ''),
      body: answer.body,
    }
  }),
  mediaUrl: url => url,
}
