import type { Headphones } from './types'

export const headphones: Headphones = {
  /** Browsers pause the page by themselves. */
  onUnplugged: () => () => {},
}
