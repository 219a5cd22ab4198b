import type { Working } from './types'

/** Null, because a browser needs no notification to let a page continue its work. */
export const working: Working | null = null
