import type { IsFirstStart } from './types'

// It spares browsers a wait for the parts of the app. The phone has them all.
export const isFirstStart: IsFirstStart = async () => false
