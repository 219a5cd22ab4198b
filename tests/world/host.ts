import type { Settings } from '../../services/settings'
import { start } from '../../services/start'
import { type Corner, startWorld } from './world'

type Options = Parameters<typeof start>[1] & {
  /** The hosts and paths that exist. By default, those of the tests. */
  corners?: Corner
}

/** Starts the services host with a fake internet behind its relay. */
export async function startInWorld(settings: Settings, { corners, ...options }: Options = {}) {
  const world = await startWorld(corners)
  const host = await start({ ...settings, standIns: world.standIns }, options)
  return {
    port: host.port,
    async close() {
      await host.close()
      await world.close()
    },
  }
}
