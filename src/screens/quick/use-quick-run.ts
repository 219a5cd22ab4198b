import { useIsFocused } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { draftOf, keepDraft } from '@/core/drafts'
import { useSettings } from '@/core/settings/settings'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { useIsInFront } from '@/platform/app-state/in-front'
import type { QuickActions } from './live-quick'
import {
  afterSaving,
  afterSavingWord,
  type InterruptedRound,
  initialState,
  marksAfterLeaving,
  pointsIn,
  type QuickRound,
  repeatSkipped,
  resumeRound,
  withoutRemoved,
} from './quick-round'
import { type QuickMark, type QuickRoundState, type QuickUiState, useQuickUi } from './quick-ui'
import { usePassRing } from './use-pass-ring'

export type QuickRun = ReturnType<typeof useQuickRun>

type RunSnapshot = {
  state: QuickRoundState
  chosen: Pick<QuickUiState, 'auto' | 'mask'>
}

const DRAFT_KEY = 'quick review'

/** Runs the quick review of a round. Only rounds of the user's own items have `actions`. */
export function useQuickRun(round: QuickRound, doneAtStart: boolean, actions?: QuickActions) {
  const { round: stored, auto, mask, setRound, setPlay, words, toggleWord } = useQuickUi()
  const name = `quick run ${round.itemKey}`
  const [reloaded] = useState(() => restoreAfterReload<RunSnapshot>(name))
  const [{ start, spentMs }] = useState(() => {
    const interrupted = doneAtStart ? null : draftOf<InterruptedRound>(DRAFT_KEY)
    const resumed = reloaded?.state ?? resumeRound(round, interrupted)
    if (!resumed) return { start: initialState(round, doneAtStart), spentMs: 0 }
    return {
      start: resumed,
      spentMs: interrupted?.state.key === resumed.key ? interrupted.spentMs : 0,
    }
  })
  const [startedAt, setStartedAt] = useState(() => Date.now() - spentMs)
  const isInFront = useIsInFront()
  useEffect(() => {
    if (isInFront) return
    const hiddenAt = Date.now()
    return () => setStartedAt(at => at + Date.now() - hiddenAt)
  }, [isInFront])
  const state = stored?.key === round.itemKey ? stored : start
  const snapshot: RunSnapshot = { state, chosen: { auto, mask } }
  usePersistAcrossReload(round.demo ? null : name, snapshot)
  useEffect(() => {
    if (reloaded) useQuickUi.setState(reloaded.chosen)
  }, [reloaded])
  useClearOnClose()

  const points = pointsIn(round, state)
  const isDone = state.done || points.length === 0
  const current = Math.min(state.index, Math.max(0, points.length - 1))
  const point = isDone ? undefined : points[current]
  const at = point?.key
  useEffect(() => {
    if (round.demo || state === start) return
    const interrupted: InterruptedRound | null =
      at === undefined ? null : { state, at, spentMs: Date.now() - startedAt }
    keepDraft(DRAFT_KEY, interrupted)
  }, [round.demo, state, start, at, startedAt])
  const line = point && (state.chips[point.key] ?? point.line)
  const cue = (line !== undefined && round.cues.get(line)) || null

  const wordKey = point && `${round.itemKey}|${point.key}`
  const isWordSaved =
    point !== undefined && (actions ? actions.isWordSaved(point) : words[wordKey!] === true)
  const isLineSaved =
    point !== undefined &&
    (actions ? cue !== null && actions.isLineSaved(cue) : state.marks[point.key] === 'saved')

  const restart = () => setPlay(true, 1)

  function moveTo(target: number, mark?: QuickMark): void {
    const marks = marksAfterLeaving(state, point, mark)
    restart()
    if (target < points.length) {
      setRound({ ...state, marks, index: Math.max(0, target) })
      return
    }
    const elapsedSec = Math.round((Date.now() - startedAt) / 1000)
    setRound({ ...state, marks, index: points.length, done: true, elapsedSec })
  }

  // Stops the timer while the user reads an explanation on another page.
  const isFocused = useIsFocused()
  const chosenSpeed = useSettings(({ s }) => s.speed)
  const speed = round.demo ? 1 : chosenSpeed
  const ring = usePassRing({
    isOn: isFocused && point !== undefined,
    lineId: `${point?.key} ${line}`,
    lineMs: cue ? (cue.end - cue.begin) / speed : undefined,
    onFlip: () => moveTo(current + 1),
  })

  const currentState = actions
    ? withoutRemoved(state, round, actions.isLineSaved, actions.isWordSaved)
    : state
  return {
    state: currentState,
    points,
    isDone,
    current,
    point,
    line,
    cue,
    isWordSaved,
    isLineSaved,
    ring,
    moveTo,
    restart,
    finish: () => moveTo(points.length),
    chooseLine(chosen: number): void {
      if (!point || chosen === line) return
      setRound({ ...state, chips: { ...state.chips, [point.key]: chosen } })
      restart()
    },
    toggleLine(): void {
      if (!point || line === undefined) return
      const isSaved = actions ? cue !== null && actions.toggleLine(cue) : !isLineSaved
      // Both are false if the user was asked to sign in: nothing was saved.
      if (isSaved || isLineSaved) setRound(afterSaving(state, point, line, isSaved))
    },
    toggleWord(): void {
      if (!point) return
      if (actions) actions.toggleWord(point, cue)
      else toggleWord(wordKey!)
      setRound(afterSavingWord(state, point, !isWordSaved))
    },
    markKnown(): void {
      if (!point) return
      actions?.markKnown(point)
      moveTo(current + 1, 'known')
    },
    /** Repeats the points that were skipped. */
    again(): void {
      setStartedAt(Date.now())
      restart()
      setRound(repeatSkipped(currentState, points))
    },
  }
}

/** Clears the store when the page closes, unless another page has started a round meanwhile. */
function useClearOnClose(): void {
  const round = useQuickUi(state => state.round)
  const lastRound = useRef(round)
  useEffect(() => {
    lastRound.current = round
  }, [round])
  useEffect(
    () => () => {
      const { round, setRound, setPlay } = useQuickUi.getState()
      if (round !== lastRound.current) return
      setRound(null)
      setPlay(true, 1)
    },
    [],
  )
}
