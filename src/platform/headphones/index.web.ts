import type { Headphones } from './types'

export const headphones: Headphones = {
  /** Browsers pause playback by themselves when headphones are unplugged. */
  onUnplugged: () => () => {},
}
