import { useMemo } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { type MinimapBar, minimapOf } from '@/analysis/minimap'
import { cueNo } from '@/core/labels'
import { useScene } from '@/core/state/frozen'
import { usePlayback } from '@/playback/core/playback-store'
import { useDemo } from '@/scenes/demo'
import { designedCursor } from '../demo/demo-view'
import type { MinimapView, PlayerView, SeekCue } from '../types'
import { clockOf } from './format'

// The bars as they stand on the designed track, and the marker that goes over them.
const TRACK_W = 254.8
const BAR_W = 3
const MARKER = { left: -6, width: 14 }

/** Lights up the bars below the marker, and dims those that are still to come. */
export function barsAt(bars: readonly MinimapBar[], cursor: number): readonly MinimapBar[] {
  if (bars.length < 2) return bars
  const step = (TRACK_W - BAR_W) / (bars.length - 1)
  const from = cursor * TRACK_W + MARKER.left
  const to = from + MARKER.width
  return bars.map((bar, i) => {
    const x = i * step
    if (x + BAR_W <= from) return bar
    return { h: bar.h, tone: x >= to ? 'unplayed' : 'current' }
  })
}

/** The whole item with the place that is played. Draws its component anew with each second. */
export function useMinimap(view: PlayerView): MinimapView {
  const { item, cues, cue, cueIndex, cueTotal, demo, durationMs } = view
  const isScene = useScene()
  const playedMs = usePlayback(state =>
    !demo && state.itemKey === item.key ? Math.floor(state.positionMs / 1000) * 1000 : null,
  )
  const demoBars = useDemo(({ minimaps }) => minimaps[item.key])
  const bars = useMemo(() => {
    if (demo) return demoBars ?? []
    return cues.length > 0 ? minimapOf(cues, durationMs && durationMs / 1000) : []
  }, [demo, demoBars, cues, durationMs])
  const seekCues = useMemo(() => seekCuesOf(cues, demo ? 0 : 1), [cues, demo])

  const positionMs = playedMs ?? cue?.begin ?? 0
  const byLine = cueTotal > 0 ? cueIndex / cueTotal : 0
  const byTime = durationMs ? Math.min(1, positionMs / durationMs) : byLine
  const cursor = demo ? (designedCursor(item.key, cueIndex) ?? byLine) : byTime
  const end = durationMs ? clockOf(durationMs) : ''
  const lineNo = demo ? cueIndex : cueIndex + 1
  return {
    bars: useMemo(() => barsAt(bars, cursor), [bars, cursor]),
    cursor,
    left: demo && !cue ? '' : clockOf(positionMs),
    right: isScene ? `${cueNo(cueIndex)}/${cueTotal}` : end,
    label: cueTotal > 0 ? `整集缩略图：第 ${lineNo} 句，共 ${cueTotal} 句` : '整集缩略图',
    durationMs,
    positionMs,
    seekCues,
  }
}

const seekCuesOf = (cues: readonly StudyCue[], firstNo: 0 | 1): SeekCue[] =>
  [...cues]
    .sort((a, b) => a.begin - b.begin)
    .map(({ begin, end, text, index }) => ({ begin, end, text, no: cueNo(index + firstNo) }))
