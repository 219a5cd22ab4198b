import type { Memory } from './types'

/** Size of the JavaScript heap, which only some browsers report. */
type Performance = { memory?: { usedJSHeapSize: number } }

export const memory: Memory = {
  footprint: () => (performance as Performance).memory?.usedJSHeapSize ?? null,
  onWarning: () => () => {},
  simulateWarning: async () => false,
}
