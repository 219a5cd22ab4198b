import { useMemo } from 'react'
import { useProgress, useSavedLinesOf } from '@/core/db/live-queries'
import { usePlayback } from '@/playback/core/playback-store'
import { useDemo } from '@/scenes/demo'
import type { PlayerView } from '../../types'
import { type Mark, marksOf, type Place, secondOf } from './place'

/** Where an item without lines stands. Draws its component anew with each second. */
export function usePlace({ item, demo, durationMs }: PlayerView): Place {
  const playedMs = usePlayback(({ itemKey, loading, positionMs }) =>
    itemKey === item.key && (positionMs > 0 || !loading) ? secondOf(positionMs) * 1000 : null,
  )
  const stored = useProgress(demo ? null : item.key)
  const shown = useDemo(({ progress }) => progress.find(({ itemKey }) => itemKey === item.key))
  const positionMs = demo ? shown?.positionMs : (playedMs ?? stored?.positionMs)
  return { positionMs: positionMs ?? 0, durationMs }
}

/** What the user has saved of the item. */
export function useMarks({ item, demo }: PlayerView): readonly Mark[] {
  const saved = useSavedLinesOf(item.key)
  const demoSaved = useDemo(({ savedLines }) => savedLines)
  return useMemo(() => {
    const marks = demo
      ? demoSaved.map(({ key, source, startMs }) => ({ key, ms: startMs, of: source.episodeKey }))
      : saved.map(({ key, itemKey, startMs }) => ({ key, ms: startMs, of: itemKey }))
    return marksOf(marks.filter(({ of }) => of === item.key))
  }, [item.key, demo, demoSaved, saved])
}
