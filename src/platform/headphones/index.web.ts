import type { Headphones } from './types'

export const headphones: Headphones = {
  /** Browsers pause by themselves. */
  onUnplugged: () => () => {},
}
