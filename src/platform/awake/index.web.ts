import type { Awake } from './types'

/** In a page that nobody sees timers go on by themselves, though up to a second late. */
export const { stayAwake, restFrom }: Awake = { stayAwake() {}, restFrom() {} }
