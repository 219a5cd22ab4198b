import type { Route } from './host'

/** Accepts and discards the app's usage events: a server for a household needs no statistics. */
export const insights: Route = (request, response, { pathname }) => {
  if (pathname !== '/insights/v1/event' || request.method !== 'POST') return false
  request.resume()
  response.writeHead(204).end()
  return true
}
