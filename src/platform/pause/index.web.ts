import type { Pause } from './types'

export const pause: Pause = ms => new Promise(resolve => setTimeout(resolve, ms))
