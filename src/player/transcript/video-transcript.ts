import { useMemo } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { useSettings } from '@/core/settings/settings'
import { sel, useDemo } from '@/core/state/demo'
import { cueNo } from '@/playback/queue/mini-player'
import type { PlaybackView } from '../types'
import { playbackOf } from '../view/playback-of'
import { isDemoLineSaved } from '../view/scene-view'
import { transcriptLines } from './lines'
import { type TranscriptModel, transcriptSub } from './model'

/** What the transcript of a demo video has been brought to by its user. */
export type VideoPlace = {
  /** Null until a line was chosen. */
  cue: number | null
  playing: boolean
  /** By line; the others are as they were. */
  saved: Readonly<Record<number, boolean>>
}

export type VideoTranscript = TranscriptModel & {
  title: string
  /** The line that the video goes on with. */
  startCue: number | null
  playback: Pick<PlaybackView, 'playing' | 'repeat' | 'saved'> & { no: string; number: number }
}

const NO_CUES: readonly StudyCue[] = []

/** The transcript of a demo video; null when there is no such video. */
export function useVideoTranscript(itemKey: string, place: VideoPlace): VideoTranscript | null {
  const settings = useSettings(({ s }) => s)
  const { items, studies, progress, savedLines } = useDemo()
  const item = items.find(({ key, kind }) => key === itemKey && kind === 'video')
  const cues = studies.find(study => study.itemKey === itemKey)?.cues ?? NO_CUES
  const rowsAt = useMemo(() => transcriptLines(itemKey, cues, 0), [itemKey, cues])
  if (!item) return null

  const shown = progress.find(row => row.itemKey === itemKey)
  const startCue = shown?.cue ?? cues[0]?.index ?? null
  const cue = place.cue ?? startCue
  const isSaved = ({ index }: StudyCue) =>
    place.saved[index] ?? isDemoLineSaved(savedLines, itemKey, index)
  const lines = rowsAt(cue, isSaved)
  const current = lines.findIndex(line => line.current)
  const { playing, repeat, saved } = playbackOf(settings, {
    playing: place.playing,
    isRepeating: settings.repeat,
    pass: 0,
    saved: lines[current]?.saved ?? false,
  })
  return {
    title: item.title,
    sub: transcriptSub(shown?.cueTotal ?? cues.length),
    lines,
    current: current < 0 ? null : current,
    demo: true,
    startCue,
    playback: { playing, repeat, saved, no: cueNo(cue ?? 0), number: cue ?? 0 },
  }
}

/** The line so many places on from another one in a demo video. */
export function neighbourCue(itemKey: string, index: number | null, step: number): number | null {
  const indexes = (sel.study(itemKey)?.cues ?? []).map(cue => cue.index).sort((a, b) => a - b)
  const place = index === null ? -1 : indexes.indexOf(index)
  return place < 0 ? null : (indexes[place + step] ?? null)
}
