import type { Pause } from './types'

export const pause: Pause = ms =>
  new Promise(resolve => {
    // Android runs no timers for an app in the background, where the next episode may begin.
    if (ms === undefined) requestIdleCallback(() => resolve())
    else setTimeout(resolve, ms)
  })
