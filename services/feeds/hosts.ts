import { CN_UNREACHABLE_HOSTS } from '@/core/net/cn-unreachable-hosts'
import type { Route } from '../host'

export const HOSTS_PATH = '/feed/v1/hosts'

const BODY = JSON.stringify({ v: 1, blocked: CN_UNREACHABLE_HOSTS })

/** Lists hosts that some users may be unable to reach. The app asks for them at each start. */
export const unreachableHosts: Route = (request, response, { pathname }) => {
  if (pathname !== HOSTS_PATH || request.method !== 'GET') return false
  response.writeHead(200, { 'content-type': 'application/json', 'cache-control': 'no-cache' })
  response.end(BODY)
  return true
}
