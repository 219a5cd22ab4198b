import type { Timers } from './types'

// In a page that nobody sees they may be up to a second late.
export const timers: Timers = { running: () => true, onStandstill() {} }
