import type { StudyCue } from '@/analysis/item-study'
import { transport } from '@/playback/core/transport'
import type { PlayerView } from '@/player/types'
import { canType } from './targets'

/** The first line that can be typed, from this one on. */
export const practisableFrom = (view: PlayerView, index: number): StudyCue | null =>
  view.cues.find(cue => cue.index >= index && canType(cue)) ?? null

/** Plays another line from its begin. What follows works on the view that will show it. */
export function jumpTo(view: PlayerView, cue: StudyCue): PlayerView {
  transport.jump(view, 'follow', cue.index)
  return { ...view, cue }
}
