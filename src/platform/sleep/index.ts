import type { Sleep } from './types'

export const sleep: Sleep = ms =>
  new Promise(resolve => {
    if (ms !== undefined) setTimeout(resolve, ms)
    // Android runs no timers in the background, where the next episode may have to start.
    else if ('requestIdleCallback' in globalThis) requestIdleCallback(() => resolve())
    // Scripts use this code in Node, where each timer would cost a millisecond.
    else setImmediate(resolve)
  })
