import type { Pause } from './types'

export const pause: Pause = ms =>
  new Promise(resolve => {
    // Android runs no timers for an app in the background, where the next episode may begin. Node,
    // in which scripts use the app's code, has nothing but timers.
    if (ms === undefined && 'requestIdleCallback' in globalThis)
      requestIdleCallback(() => resolve())
    else setTimeout(resolve, ms)
  })
