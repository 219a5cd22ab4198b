import type { StudyCue } from '@/analysis/item-study'
import type { SpeechCat } from '@/analysis/rules/speech-cats'
import type { ItemKey } from '@/core/db/keys'
import type { SpeechHit } from '@/ui/transcript/hits'
import { lineNoOf, type PointsKind } from '../points/item-pages'
import type { QuickMark, QuickRoundState } from './quick-ui'

/** A speech point to be reviewed. Lines go by their indexes. */
export type QuickPoint = {
  key: string
  cat: SpeechCat
  /** The short name of the category, and the full one. */
  stamp: string
  catLabel: string
  /** The ways in which it is said, and the most usual one. */
  text: string
  sample: string
  /** The standard form. */
  to: string
  /** Can be empty. */
  mean: string
  written?: string
  example?: string
  count: number
  /** Some lines that have it, and the one that is shown first. */
  lines: readonly number[]
  line: number
}

/** The speech points of an item that are reviewed one after another. */
export type QuickRound = {
  itemKey: ItemKey
  kind: PointsKind
  /** Example data. */
  demo: boolean
  title: string
  episodeNo: number | null
  /** The last line that was played or read; null where none was. */
  upTo: number | null
  /** It was heard to its end, from where the player would begin anew. */
  isOver?: boolean
  /** The points are from the lines up to there, or from all. */
  scope: 'seen' | 'all'
  points: readonly QuickPoint[]
  /** How long it takes. */
  eta: string
  cues: ReadonlyMap<number, StudyCue>
  isPoint: (hit: SpeechHit, point: QuickPoint) => boolean
  /** Where it begins. */
  start: Pick<QuickRoundState, 'index' | 'marks' | 'elapsedSec'>
}

export const MAX_LINES = 4

/** A line's number as it is shown. The demo world counts from 0. */
export const shownNo = ({ kind, demo }: Pick<QuickRound, 'kind' | 'demo'>, index: number) =>
  lineNoOf(kind, demo ? index : index + 1)

export const stateAtStart = ({ itemKey, start }: QuickRound, done: boolean): QuickRoundState => ({
  key: itemKey,
  order: null,
  index: start.index,
  done,
  marks: start.marks,
  chips: {},
  savedNo: {},
  elapsedSec: done ? start.elapsedSec : null,
})

/** A round that was left in the middle, the point that was on show, and the time spent by then. */
export type LeftRound = { state: QuickRoundState; at: string; spentMs: number }

/**
 * Goes on with the same point. What is through stays behind it; what has come since, from lines that
 * were heard in the meantime, follows.
 */
export function goOnWith(
  round: QuickRound,
  left: Pick<LeftRound, 'state' | 'at'> | null,
): QuickRoundState | null {
  if (left?.state.key !== round.itemKey) return null
  const { state, at } = left
  const keys = pointsIn(round, state).map(({ key }) => key)
  const through = keys.filter(key => key !== at && state.marks[key])
  const order = [...new Set([...through, ...keys.filter(key => key === at), ...keys])]
  return order.length > through.length ? { ...state, order, index: through.length } : null
}

/** The points of this run: all of them, or those that are looked at again. */
export function pointsIn(
  { points }: QuickRound,
  { order, isAgain }: QuickRoundState,
): readonly QuickPoint[] {
  if (!order) return points
  const ordered = order.flatMap(key => points.find(point => point.key === key) ?? [])
  return isAgain ? ordered : [...new Set([...ordered, ...points])]
}

/** What became of the points. Those marked as known before a break aren't in the round any more. */
export function countOf(
  { marks }: QuickRoundState,
  points: readonly QuickPoint[],
): Record<Exclude<QuickMark, 'word'> | 'all', number> {
  const here = (mark: QuickMark) => points.filter(({ key }) => marks[key] === mark).length
  const known = Object.values(marks).filter(mark => mark === 'known').length
  return {
    all: points.length + known - here('known'),
    known,
    saved: here('saved') + here('word'),
    skipped: here('skipped'),
  }
}

/** Leaves the point, which counts as skipped unless something was done with it. */
export const leavePoint = (
  state: QuickRoundState,
  point: QuickPoint | undefined,
  mark?: QuickMark,
): QuickRoundState['marks'] =>
  point ? { ...state.marks, [point.key]: mark ?? state.marks[point.key] ?? 'skipped' } : state.marks

/** After the line of a point was saved or removed. */
export function afterSaving(
  state: QuickRoundState,
  { key }: QuickPoint,
  line: number,
  isSaved: boolean,
): QuickRoundState {
  if (isSaved) {
    return {
      ...state,
      marks: { ...state.marks, [key]: 'saved' },
      savedNo: { ...state.savedNo, [key]: line },
    }
  }
  // A line that was saved before the round says nothing about the point.
  if (state.marks[key] !== 'saved') return state
  const { [key]: _mark, ...marks } = state.marks
  const { [key]: _line, ...savedNo } = state.savedNo
  return { ...state, marks, savedNo }
}

/** After a point was saved as a word or removed, which says less of it than its line. */
export function afterSavingWord(
  state: QuickRoundState,
  { key }: QuickPoint,
  isSaved: boolean,
): QuickRoundState {
  const { [key]: mark, ...marks } = state.marks
  if (mark === 'saved' || (!isSaved && mark !== 'word')) return state
  return { ...state, marks: isSaved ? { ...marks, [key]: 'word' } : marks }
}

/** What was saved in this run can be removed on other pages, too. */
export function stillSaved(
  state: QuickRoundState,
  { cues, points }: QuickRound,
  isLineSaved: (cue: StudyCue) => boolean,
  isWordSaved: (point: QuickPoint) => boolean,
): QuickRoundState {
  const isThere = (key: string, mark: QuickMark) => {
    const cue = cues.get(state.savedNo[key]!)
    if (mark === 'saved') return cue !== undefined && isLineSaved(cue)
    return mark !== 'word' || points.some(point => point.key === key && isWordSaved(point))
  }
  const marks = Object.entries(state.marks).map(
    ([key, mark]) => [key, isThere(key, mark) ? mark : 'skipped'] as const,
  )
  return { ...state, marks: Object.fromEntries(marks) }
}

/** Begins anew with the points that were skipped. */
export const againWith = (
  state: QuickRoundState,
  points: readonly QuickPoint[],
): QuickRoundState => ({
  key: state.key,
  isAgain: true,
  order: points.filter(({ key }) => state.marks[key] === 'skipped').map(({ key }) => key),
  index: 0,
  done: false,
  marks: {},
  chips: {},
  savedNo: {},
  elapsedSec: null,
})

export type SavedPoint = { point: QuickPoint; cue: StudyCue }

/** The lines that were saved in this run, in the order of the item. */
export const savedIn = (
  { cues }: QuickRound,
  { marks, savedNo }: QuickRoundState,
  points: readonly QuickPoint[],
): SavedPoint[] =>
  points
    .filter(({ key }) => marks[key] === 'saved')
    .flatMap(point => {
      const cue = cues.get(savedNo[point.key] ?? point.line)
      return cue ? [{ point, cue }] : []
    })
    .sort((a, b) => a.cue.index - b.cue.index)
    // Two points can be heard in one line.
    .filter(({ cue }, place, all) => cue !== all[place - 1]?.cue)
