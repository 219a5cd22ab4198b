import { useIsFocused } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { draftOf, keepDraft } from '@/core/drafts'
import { useSettings } from '@/core/settings/settings'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { useIsInFront } from '@/platform/app-state/in-front'
import type { QuickBook } from './live-quick'
import {
  afterSaving,
  afterSavingWord,
  againWith,
  goOnWith,
  type LeftRound,
  leavePoint,
  pointsIn,
  type QuickRound,
  stateAtStart,
  stillSaved,
} from './quick-round'
import { type QuickMark, type QuickRoundState, type QuickUiState, useQuickUi } from './quick-ui'
import { usePassRing } from './use-pass-ring'

export type QuickRun = ReturnType<typeof useQuickRun>

type KeptRun = {
  state: QuickRoundState
  chosen: Pick<QuickUiState, 'auto' | 'mask'>
}

const LEFT = 'quick review'

/** Runs the quick review of a round. Only rounds of the user's own items have a `book`. */
export function useQuickRun(round: QuickRound, doneAtStart: boolean, book?: QuickBook) {
  const { round: stored, auto, mask, setRound, setPlay, words, toggleWord } = useQuickUi()
  const name = `quick run ${round.itemKey}`
  const [reloaded] = useState(() => restoreAfterReload<KeptRun>(name))
  const [{ start, spentMs }] = useState(() => {
    const left = doneAtStart ? null : draftOf<LeftRound>(LEFT)
    const going = reloaded?.state ?? goOnWith(round, left)
    if (!going) return { start: stateAtStart(round, doneAtStart), spentMs: 0 }
    return { start: going, spentMs: left?.state.key === going.key ? left.spentMs : 0 }
  })
  const [startedAt, setStartedAt] = useState(() => Date.now() - spentMs)
  const isInFront = useIsInFront()
  useEffect(() => {
    if (isInFront) return
    const leftAt = Date.now()
    return () => setStartedAt(at => at + Date.now() - leftAt)
  }, [isInFront])
  const state = stored?.key === round.itemKey ? stored : start
  const kept: KeptRun = { state, chosen: { auto, mask } }
  usePersistAcrossReload(round.demo ? null : name, kept)
  useEffect(() => {
    if (reloaded) useQuickUi.setState(reloaded.chosen)
  }, [reloaded])
  useClearedStore()

  const points = pointsIn(round, state)
  const isDone = state.done || points.length === 0
  const current = Math.min(state.index, Math.max(0, points.length - 1))
  const point = isDone ? undefined : points[current]
  const at = point?.key
  useEffect(() => {
    if (round.demo || state === start) return
    const left: LeftRound | null =
      at === undefined ? null : { state, at, spentMs: Date.now() - startedAt }
    keepDraft(LEFT, left)
  }, [round.demo, state, start, at, startedAt])
  const line = point && (state.chips[point.key] ?? point.line)
  const cue = (line !== undefined && round.cues.get(line)) || null

  const wordKey = point && `${round.itemKey}|${point.key}`
  const isWordSaved =
    point !== undefined && (book ? book.isWordSaved(point) : words[wordKey!] === true)
  const isLineSaved =
    point !== undefined &&
    (book ? cue !== null && book.isLineSaved(cue) : state.marks[point.key] === 'saved')

  const restart = () => setPlay(true, 1)

  function moveTo(target: number, mark?: QuickMark): void {
    const marks = leavePoint(state, point, mark)
    restart()
    if (target < points.length) {
      setRound({ ...state, marks, index: Math.max(0, target) })
      return
    }
    const elapsedSec = Math.round((Date.now() - startedAt) / 1000)
    setRound({ ...state, marks, index: points.length, done: true, elapsedSec })
  }

  // Stops the timer while the user reads an explanation on another page.
  const isOnShow = useIsFocused()
  const chosenSpeed = useSettings(({ s }) => s.speed)
  const speed = round.demo ? 1 : chosenSpeed
  const ring = usePassRing({
    isOn: isOnShow && point !== undefined,
    lineId: `${point?.key} ${line}`,
    lineMs: cue ? (cue.end - cue.begin) / speed : undefined,
    onFlip: () => moveTo(current + 1),
  })

  const shown = book ? stillSaved(state, round, book.isLineSaved, book.isWordSaved) : state
  return {
    state: shown,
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
      const isSaved = book ? cue !== null && book.toggleLine(cue) : !isLineSaved
      // Both are false if the user was asked to sign in: nothing was saved.
      if (isSaved || isLineSaved) setRound(afterSaving(state, point, line, isSaved))
    },
    toggleWord(): void {
      if (!point) return
      if (book) book.toggleWord(point, cue)
      else toggleWord(wordKey!)
      setRound(afterSavingWord(state, point, !isWordSaved))
    },
    markKnown(): void {
      if (!point) return
      book?.markKnown(point)
      moveTo(current + 1, 'known')
    },
    /** Repeats the points that were skipped. */
    again(): void {
      setStartedAt(Date.now())
      restart()
      setRound(againWith(shown, points))
    },
  }
}

/** Clears the store when the page closes, unless another page has started a round meanwhile. */
function useClearedStore(): void {
  const round = useQuickUi(state => state.round)
  const own = useRef(round)
  useEffect(() => {
    own.current = round
  }, [round])
  useEffect(
    () => () => {
      const { round, setRound, setPlay } = useQuickUi.getState()
      if (round !== own.current) return
      setRound(null)
      setPlay(true, 1)
    },
    [],
  )
}
