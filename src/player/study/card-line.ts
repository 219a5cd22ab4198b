import { useEffect } from 'react'
import type { FlowStep, FlowSubs } from '@/core/settings/flow-model'
import { nowPlayingControls } from '@/playback/core/card'
import type { ShownPlayer } from './use-study-of-screen'

/** Which part of a line the user may see. */
function seenOf({ mode, masked }: ShownPlayer, step: FlowStep | null): FlowSubs {
  const isByEar = mode === 'dictation' || (step !== null && 'subs' in step && step.subs === 'none')
  if (isByEar) return 'none'
  return masked ? 'jp' : 'both'
}

/** The system's card tells no more of a line than the player itself. */
export function useCardLine(player: ShownPlayer, step: FlowStep | null): void {
  const { isOnTop } = player
  const seen = seenOf(player, step)
  useEffect(() => {
    if (isOnTop) nowPlayingControls.showLine(seen)
  }, [isOnTop, seen])
  useEffect(() => () => nowPlayingControls.showLine('both'), [])
}
