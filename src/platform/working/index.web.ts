import type { Working } from './types'

/** In a browser, what a page does goes on by itself for as long as that can be had. */
export const working: Working | null = null
