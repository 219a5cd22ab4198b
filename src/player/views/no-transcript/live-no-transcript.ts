import type { StudyCue } from '@/analysis/item-study'
import { removeLine, saveLine } from '@/core/db/accessors/saved'
import { type LineKey, lineKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import type { SavedLine } from '@/core/db/saved-records'
import { needLogin } from '@/core/gate/gate'
import { lineOf, playSavedCue } from '@/playback/core/saved-line'
import { transport } from '@/playback/core/transport'
import type { PlayerView } from '../../types'
import { liveTranscription } from './live-transcription'
import type { NoTranscriptAdapter } from './types'
import { useMarks, usePosition } from './use-position'
import { useTranscription } from './use-transcription'

export const liveNoTranscript: NoTranscriptAdapter = {
  useTranscription,
  transcribe: liveTranscription,
  usePosition,
  setPlaying: (view, isPlaying) => transport.setPlaying(view, 'follow', isPlaying),
  seek: (view, ms) => transport.seek(view, 'follow', ms),
  useMarks,
  toggleMark(view, positionMs, mark) {
    if (mark) removeLine(db, mark.key)
    else if (!needLogin()) {
      const key = lineKey(view.item.key, { startMs: positionMs })
      saveLine(db, key, view.item.key, positionMs, momentLineOf(view, positionMs, key))
      playSavedCue()
    }
  },
}

/** Returns a saved line without text, which only marks a moment. */
export function momentLineOf(view: PlayerView, ms: number, key: LineKey): SavedLine {
  const silence: StudyCue = {
    index: 0,
    begin: ms,
    end: ms,
    text: '',
    analysis: { blocks: [], hits: [], styles: [], subtext: [] },
  }
  const { index: _, ...line } = lineOf(view, silence, key)
  return line
}
