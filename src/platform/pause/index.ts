import type { Pause } from './types'

export const pause: Pause = ms =>
  new Promise(resolve => {
    if (ms !== undefined) setTimeout(resolve, ms)
    // Android runs no timers for an app in the background, where the next episode may begin.
    else if ('requestIdleCallback' in globalThis) requestIdleCallback(() => resolve())
    // Node, in which scripts use the app's code, would lose a millisecond with each timer.
    else setImmediate(resolve)
  })
