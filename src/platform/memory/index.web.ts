import type { Memory } from './types'

/** What scripts hold. Some browsers tell. */
type Performance = { memory?: { usedJSHeapSize: number } }

export const memory: Memory = {
  footprint: () => (performance as Performance).memory?.usedJSHeapSize ?? null,
  onWarning: () => () => {},
  simulateWarning: async () => false,
}
