import type { StudyCue } from '@/analysis/item-study'
import { removeLine, saveLine } from '@/core/db/accessors/saved'
import { type LineKey, lineKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import type { SavedLine } from '@/core/db/saved-records'
import { needLogin } from '@/core/gate/gate'
import { useNowPlaying } from '@/playback/core/now-playing'
import { lineOf, playSavedCue } from '@/playback/core/saved-line'
import { transport } from '@/playback/core/transport'
import { patchDemo } from '@/scenes/demo'
import type { PlayerView } from '../../types'
import type { Mark, Place } from './place'

/** What can be done with an item that has no lines. */
export const noTranscript = {
  togglePlay(view: PlayerView) {
    const { playing } = view.playback
    if (view.demo) useNowPlaying.getState().set({ itemKey: view.item.key, playing: !playing })
    else transport.setPlaying(view, 'follow', !playing)
  },

  skip(view: PlayerView, { positionMs, durationMs }: Place, byMs: number) {
    const target = Math.min(durationMs ?? Number.POSITIVE_INFINITY, Math.max(0, positionMs + byMs))
    if (view.demo) showDemoPlace(view.item.key, target)
    else transport.seek(view, 'follow', target)
  },

  playFrom(view: PlayerView, ms: number) {
    if (view.demo) showDemoPlace(view.item.key, ms)
    else {
      transport.seek(view, 'follow', ms)
      transport.setPlaying(view, 'follow', true)
    }
  },

  /** Takes back what was saved there, or else saves the place. */
  toggleMark(view: PlayerView, positionMs: number, mark: Mark | undefined) {
    if (view.demo) {
      const key = `line-${view.item.key}-${positionMs}`
      patchDemo(world => {
        if (!mark) world.savedLines.unshift(placeOf(view, positionMs, key))
        else world.savedLines = world.savedLines.filter(line => line.key !== mark.key)
      })
    } else if (mark) removeLine(db, mark.key)
    else if (!needLogin()) {
      const key = lineKey(view.item.key, { startMs: positionMs })
      saveLine(db, key, view.item.key, positionMs, placeOf(view, positionMs, key))
      playSavedCue()
    }
  },
}

function showDemoPlace(itemKey: string, positionMs: number) {
  patchDemo(({ progress }) => {
    const row = progress.find(shown => shown.itemKey === itemKey)
    if (!row) progress.push({ itemKey, positionMs })
    else {
      row.positionMs = positionMs
      delete row.remainingClockLabel
    }
  })
}

/** A saved line without words, which only knows its place. */
function placeOf(view: PlayerView, ms: number, key: LineKey): SavedLine {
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
