import type { IsFirstStart } from './types'

// The answer lets browsers show the welcome page before the app's other parts have loaded. Android
// has them all.
export const isFirstStart: IsFirstStart = async () => false
