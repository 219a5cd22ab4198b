import type { RingSpec } from '../chrome/dock/PlayButton'
import type { PlaybackView } from '../types'

/** Returns the ring around the play button while a line is repeated. */
export function ringOf({ on, count, pass }: PlaybackView['repeat']): RingSpec | undefined {
  if (!on || pass === 0) return undefined
  const total = count === '∞' ? 1 : count
  return { total, done: Math.min(pass, total), current: pass }
}
