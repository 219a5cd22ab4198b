import { lookup } from 'node:dns/promises'
import { openDatabase } from './database/database'
import { feedRelay } from './feeds/feed-relay'
import { unreachableHosts } from './feeds/hosts'
import { type RunningHost, startHost } from './host'
import { relay } from './relay/relay'
import type { Settings } from './settings'
import { webBuild } from './web-build'

/** Starts everything that the host offers. */
export async function start(settings: Settings): Promise<RunningHost> {
  const database = await openDatabase(settings.dataFolder, [])
  try {
    const reach = {
      ...settings,
      resolve: (hostname: string) => lookup(hostname, { all: true }),
      connectMs: 15_000,
      answerMs: settings.waitMs,
      idleMs: settings.waitMs,
    }
    const host = await startHost({
      ...settings,
      routes: [
        relay(reach),
        // Nobody can sign in to this host yet, so that no token is a good one.
        feedRelay({ ...reach, isSignedIn: async () => false }),
        unreachableHosts,
        await webBuild(settings.webFolder),
      ],
    })
    return {
      port: host.port,
      async close() {
        await host.close()
        database.close()
      },
    }
  } catch (error) {
    database.close()
    throw error
  }
}
