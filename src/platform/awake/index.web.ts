import type { Awake } from './types'

/** Timers keep running in a hidden page, though up to a second late. */
export const { stayAwake, allowSleep }: Awake = { stayAwake() {}, allowSleep() {} }
