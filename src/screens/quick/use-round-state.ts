import { useEffect, useState } from 'react'
import { draftOf, saveDraft } from '@/core/drafts'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { useIsInFront } from '@/platform/app-state/in-front'
import {
  type InterruptedRound,
  initialState,
  progressIn,
  type QuickRound,
  resumeRound,
} from './quick-round'
import { type QuickRoundState, type QuickUiState, useQuickUi } from './quick-ui'

type ReloadSnapshot = {
  state: QuickRoundState
  chosen: Pick<QuickUiState, 'auto' | 'mask'>
}

const DRAFT_KEY = 'quick review'

/**
 * Returns the state of a round, which survives a reload of the page. An unfinished round is also
 * saved as a draft, so that the user can resume it after closing the page.
 */
export function useRoundState(round: QuickRound, doneAtStart: boolean) {
  const { auto, mask } = useQuickUi()
  const reloadKey = `quick run ${round.itemKey}`
  const [reloaded] = useState(() => restoreAfterReload<ReloadSnapshot>(reloadKey))
  const [start] = useState(() => startOf(round, doneAtStart, reloaded))
  const [state, setState] = useState(start.state)
  const stopwatch = useStopwatch(start.spentMs)

  const snapshot: ReloadSnapshot = { state, chosen: { auto, mask } }
  usePersistAcrossReload(round.demo ? null : reloadKey, snapshot)
  useEffect(() => {
    if (reloaded) useQuickUi.setState(reloaded.chosen)
  }, [reloaded])

  const progress = progressIn(round, state)
  const pointKey = progress.point?.key
  const { startedAt } = stopwatch
  useEffect(() => {
    if (round.demo || state === start.state) return
    const interrupted: InterruptedRound | null =
      pointKey === undefined ? null : { state, at: pointKey, spentMs: Date.now() - startedAt }
    saveDraft(DRAFT_KEY, interrupted)
  }, [round.demo, state, start, pointKey, startedAt])
  return { state, setState, progress, stopwatch }
}

function startOf(
  round: QuickRound,
  doneAtStart: boolean,
  reloaded: ReloadSnapshot | null,
): Pick<InterruptedRound, 'state' | 'spentMs'> {
  const { round: sceneState } = useQuickUi.getState()
  if (sceneState?.key === round.itemKey) return { state: sceneState, spentMs: 0 }
  const interrupted = doneAtStart ? null : draftOf<InterruptedRound>(DRAFT_KEY)
  const resumed = reloaded?.state ?? resumeRound(round, interrupted)
  if (!resumed) return { state: initialState(round, doneAtStart), spentMs: 0 }
  const spentMs = interrupted?.state.key === resumed.key ? interrupted.spentMs : 0
  return { state: resumed, spentMs }
}

/** Measures time, except while the app is hidden. */
function useStopwatch(initialMs: number) {
  const [startedAt, setStartedAt] = useState(() => Date.now() - initialMs)
  const isInFront = useIsInFront()
  useEffect(() => {
    if (isInFront) return
    const hiddenAt = Date.now()
    return () => setStartedAt(at => at + Date.now() - hiddenAt)
  }, [isInFront])
  return { startedAt, restart: () => setStartedAt(Date.now()) }
}
