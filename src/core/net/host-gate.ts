import { pause } from '@/platform/pause'
import { hostOf, isOnHosts } from './host-names'

// Manners towards the sites whose article pages the app fetches.

/** The name under which the app asks robots.txt. */
export const ROBOTS_AGENT = 'Tavolin'

/** Sites whose articles are never fetched in full: part of them is sold there. */
export const NO_FULL_TEXT: readonly string[] = ['note.com']

export const HOST_GAP_MS = 1000

const MAX_HOSTS = 500
const HOST_NAME = /^(?=.{1,253}$)(?:[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?\.)+[a-z]{2,63}$/

export function noFullText(url: string, hosts: readonly string[] = NO_FULL_TEXT): boolean {
  const site = hostOf(url)
  return site !== null && isOnHosts(site, hosts)
}

/** The valid names of a host list that a server sent, or null when it is no list. */
export function parseHosts(value: unknown): string[] | null {
  if (!Array.isArray(value)) return null
  return value.filter(host => typeof host === 'string' && HOST_NAME.test(host)).slice(0, MAX_HOSTS)
}

export type HostGate = {
  /** Runs `fn` once every earlier call to the same host has ended and the gap has passed. */
  run<T>(url: string, fn: () => Promise<T>): Promise<T>
}

export function createHostGate({
  gapMs = HOST_GAP_MS,
  now = Date.now,
  sleep = pause,
} = {}): HostGate {
  /** For each host, when the last of its calls so far has ended. */
  const ends = new Map<string, Promise<number>>()

  return {
    run(url, fn) {
      const site = hostOf(url)
      if (site === null) return fn()

      const previousEnd = ends.get(site) ?? Promise.resolve(Number.NEGATIVE_INFINITY)
      const call = previousEnd.then(async endedAt => {
        const waitMs = endedAt + gapMs - now()
        // A clock that was set back must not make anyone wait for the old time to return.
        if (waitMs > 0) await sleep(Math.min(waitMs, gapMs))
        return fn()
      })
      ends.set(site, call.then(now, now))
      return call
    },
  }
}
