import { useEffect, useRef } from 'react'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { studyPlayback } from '@/playback/core/live-transport'
import { type StudyKind, usePlayerUi } from '@/player/player-ui'
import type { PlayerView } from '@/player/types'
import { DRILL_PLAYBACK } from './drill-actions'
import { flowUnderWay, followLine, type LeftFlow, leaveFlow, returnToFlow } from './flow'
import { endStudy, givePlaybackBack, takePlayback } from './run'
import { enterShadow, roundKeyOf } from './shadowing'
import { study } from './state'
import { bindView, currentView } from './view'

export type ShownPlayer = {
  view: PlayerView | null
  /** The study mode that the player shows. */
  mode: StudyKind | null
  /** The Chinese line is covered. */
  masked?: boolean
  /** Whether no other player was opened over this one. */
  isOnTop: boolean
  /** It was opened for one line, and not to go on with the item. */
  isForLine?: boolean
}

/** Ties the controller to the player screen, as long as that is there. */
export function useStudyOfScreen({ view, mode, isOnTop, isForLine }: ShownPlayer): void {
  const itemKey = view?.item.key
  const latest = useRef(view)

  // What was studied in a player below this one ends here.
  useEffect(() => {
    const before = currentView()
    if (isOnTop && before && before.item.key !== itemKey) endStudy()
  }, [isOnTop, itemKey])

  useEffect(() => {
    latest.current = view
    if (isOnTop) bindView(view)
  })

  // A flow that another player has ended leaves no Chinese covered here.
  const hadFlow = useRef(false)
  useEffect(() => {
    if (!isOnTop) return
    if (hadFlow.current) usePlayerUi.getState().set({ masked: false })
    return () => {
      hadFlow.current = study().flow.on
    }
  }, [isOnTop])

  useEffect(() => {
    if (!isOnTop || !latest.current) return
    const reloaded = restoreAfterReload<LeftFlow>('flow')
    if (reloaded || !isForLine) returnToFlow(latest.current, reloaded)
  }, [isOnTop, isForLine])
  // It goes on once the lines are there. Another reload may come first.
  const isRead = isOnTop && !view?.cuesLoading
  usePersistAcrossReload(isRead ? 'flow' : null, view && flowUnderWay(view))

  // Whoever leaves a study mode by any way gets the playback back.
  useEffect(() => {
    if (!isOnTop) return
    const playing = studyPlayback.current()
    if (mode && !playing?.hold) takePlayback(latest.current, DRILL_PLAYBACK)
    else if (!mode && playing && !study().flow.on) givePlaybackBack()
  }, [mode, isOnTop])

  // Flows and shadowing follow the user from line to line.
  const line = view && roundKeyOf(view)
  const isPlaying = view?.playback.playing
  // biome-ignore lint/correctness/useExhaustiveDependencies: who plays on follows as well
  useEffect(() => {
    if (isOnTop && line && latest.current) followLine(latest.current)
  }, [line, isPlaying, isOnTop])
  const round = mode === 'shadow' ? line : null
  useEffect(() => {
    const now = latest.current
    if (!isOnTop || !now || !round || study().flow.on || study().shadow?.key === round) return
    enterShadow(now, !now.playback.playing)
  }, [round, isOnTop])

  useEffect(
    () => () => {
      if (currentView() !== latest.current) return
      if (latest.current) leaveFlow(latest.current)
      endStudy()
      bindView(null)
    },
    [],
  )
}
