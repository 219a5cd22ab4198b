import type { Sleep } from './types'

export const sleep: Sleep = ms => new Promise(resolve => setTimeout(resolve, ms))
