import { useEffect } from 'react'
import type { FlowStep, FlowSubs } from '@/core/settings/flow-model'
import { nowPlayingControls } from '@/playback/core/now-playing-controls'
import type { ShownPlayer } from './use-study-lifecycle'

/** Returns which parts of the line the player currently shows. */
function visibleSubsOf({ mode, masked }: ShownPlayer, step: FlowStep | null): FlowSubs {
  const isByEar = mode === 'dictation' || (step !== null && 'subs' in step && step.subs === 'none')
  if (isByEar) return 'none'
  return masked ? 'jp' : 'both'
}

/** Keeps the lock screen from showing more of a line than the player does. */
export function useLockScreenLine(player: ShownPlayer, step: FlowStep | null): void {
  const { isOnTop } = player
  const subs = visibleSubsOf(player, step)
  useEffect(() => {
    if (isOnTop) nowPlayingControls.setVisibleLinePart(subs)
  }, [isOnTop, subs])
  useEffect(() => () => nowPlayingControls.setVisibleLinePart('both'), [])
}
