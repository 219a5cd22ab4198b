import type { Settings } from '../../services/settings'
import { start } from '../../services/start'
import { type Corner, startWorld } from './world'

type Options = Parameters<typeof start>[1] & {
  /** What there is in the world; that of the tests without it. */
  corners?: Corner
}

/** Starts the app's host with a made-up world behind its relay. */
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
