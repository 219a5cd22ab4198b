import { fetch } from 'expo/fetch'
import { createHttpFetch } from './exchange'
import type { Http } from './types'

export const http: Http = {
  fetch: createHttpFetch(async (url, { method, headers, body }, signal) => {
    const response = await fetch(url, {
      method,
      headers,
      body: body as BodyInit | undefined,
      signal,
      credentials: 'omit',
    })
    return {
      status: response.status,
      headers: response.headers,
      url: response.url.replace(/#.*/, ''),
      body: response.body,
    }
  }),
  mediaUrl: url => url,
}
