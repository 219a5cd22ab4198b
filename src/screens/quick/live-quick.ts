import { useMemo, useState } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { isKnownHit } from '@/analysis/known-hits'
import { catShortOf } from '@/analysis/rules/engine/match'
import { knownKeys } from '@/core/db/accessors/known'
import { getProgress } from '@/core/db/accessors/progress'
import type { ItemKey } from '@/core/db/keys'
import { useItem, useSavedWords, useSource } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { DbItem, DbProgress, DbSource } from '@/core/db/schema'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { playingLine, useNowPlaying } from '@/playback/core/now-playing'
import { useLiveStudy } from '@/player/model/live-study'
import { useSavedKeys } from '@/player/model/saved-keys'
import { savedWordId } from '@/translate/dict/saved-word'
import { cuesOf, groupHits, groupWords, type HitGroup, meaningHead } from '../points/hit-groups'
import { awaitedOf, reachedOf } from '../points/live-points'
import { minutesLabel, type PointsView, upToOf } from '../points/points-view'
import { MAX_LINES, type QuickPoint, type QuickRound } from './quick-round'
import { lineKeyOf, markPointKnown, toggleLine, toggleWord } from './quick-writes'

type ReviewedItem = {
  item: Pick<DbItem, 'key' | 'kind' | 'title' | 'episode' | 'finishedAt'>
  cues: readonly StudyCue[]
  known: ReadonlySet<string>
  /** Index of the current line. */
  reached: number | null
  /** Whether to review all lines. */
  isWhole?: boolean
}

/**
 * Creates a round from the points that the user doesn't know yet in the lines so far. If there are
 * none, it takes all lines.
 */
export function liveQuick({ item, cues, known, reached, isWhole }: ReviewedItem): QuickRound {
  const unknownIn = (lines: readonly StudyCue[]) =>
    groupHits(lines).filter(group => !isKnownHit(known, group.sample))
  const isWithinLines = !isWhole && reached !== null && reached < cues.length
  const seen = unknownIn(isWithinLines ? cues.slice(0, reached + 1) : [])
  const points = (seen.length > 0 ? seen : unknownIn(cues)).map(pointOf)
  return {
    itemKey: item.key,
    kind: item.kind,
    demo: false,
    title: item.title,
    episodeNo: item.episode,
    upTo: reached,
    isFinished: item.kind !== 'article' && item.finishedAt !== null,
    scope: seen.length > 0 ? 'seen' : 'all',
    points,
    eta: minutesLabel(points.length),
    cues: new Map(cues.map(cue => [cue.index, cue])),
    isHitOf: ({ groupKey }, { key }) => groupKey === key,
    start: { index: 0, marks: {}, elapsedSec: null },
  }
}

function pointOf(group: HitGroup): QuickPoint {
  const { key, sample, occurrences } = group
  const { cat, catLabel, text, to, mean, written, ex, noted } = sample
  const lines = cuesOf(group).slice(0, MAX_LINES)
  return {
    key,
    cat,
    stamp: catShortOf(sample),
    catLabel,
    text: groupWords(group),
    sample: text,
    to,
    mean: noted ? meaningHead(mean) : '',
    ...(written && { written }),
    ...(noted && ex && { example: ex }),
    count: occurrences.length,
    lines,
    line: lines[0]!,
  }
}

/** Reads and changes what the user has saved or marked as known. */
export type QuickActions = {
  isLineSaved(cue: StudyCue): boolean
  isWordSaved(point: QuickPoint): boolean
  /** Returns whether the line is now saved. */
  toggleLine(cue: StudyCue): boolean
  toggleWord(point: QuickPoint, cue: StudyCue | null): void
  markKnown(point: QuickPoint): void
}

type Start = { known: readonly string[]; progress: DbProgress | null; playing: number | null }

const readStart = (itemKey: ItemKey): Start => ({
  known: knownKeys(db, 'point'),
  progress: getProgress(db, itemKey),
  playing: playingLine(useNowPlaying.getState(), itemKey),
})

/**
 * Returns the round of an item in the library, or null for `quick` until its points are available.
 */
export function useLiveQuick(
  itemKey: ItemKey,
  isWhole: boolean,
): { quick: { round: QuickRound; actions: QuickActions } | null; awaited: PointsView['awaited'] } {
  const item = useItem(itemKey)
  const source = useSource(item?.sourceKey)
  const study = useLiveStudy(item && itemKey)
  const { cues } = study
  const awaited = awaitedOf(study)
  // Read once: what is learned or played during the round must not remove cards from it.
  const name = `quick ${itemKey}`
  const [start] = useState(() => restoreAfterReload<Start>(name) ?? readStart(itemKey))
  usePersistAcrossReload(name, start)
  const round = useMemo(() => {
    if (!item || !cues?.length || awaited) return null
    const upTo = upToOf(cues, reachedOf(item, start.progress, start.playing))
    const reached = upTo < 0 ? null : upTo
    return liveQuick({ item, cues, known: new Set(start.known), reached, isWhole })
  }, [item, cues, awaited, start, isWhole])
  const actions = useActions(item, source)
  return { quick: round && actions && { round, actions }, awaited }
}

function useActions(item: DbItem | null, source: DbSource | null): QuickActions | null {
  const savedLines = useSavedKeys()
  const savedWords = useSavedWords()
  if (!item) return null
  const isLineSaved = (cue: StudyCue) => savedLines.has(lineKeyOf(item, cue))
  const isWordSaved = ({ sample, to }: QuickPoint) =>
    savedWords.some(({ id }) => id === savedWordId(sample, to))
  return {
    isLineSaved,
    isWordSaved,
    toggleLine: cue => toggleLine({ item, source }, cue, isLineSaved(cue)),
    toggleWord: (point, cue) => toggleWord(item, point, cue, isWordSaved(point)),
    markKnown: ({ key }) => markPointKnown(key),
  }
}
