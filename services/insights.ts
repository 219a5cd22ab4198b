import type { Route } from './host'

/** Takes what the app counts of its use. This host serves a household and keeps none of it. */
export const insights: Route = (request, response, { pathname }) => {
  if (pathname !== '/insights/v1/event' || request.method !== 'POST') return false
  request.resume()
  response.writeHead(204).end()
  return true
}
