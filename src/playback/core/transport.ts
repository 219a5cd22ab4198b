import type { StudyCue } from '@/analysis/item-study'
import { setHitKnown } from '@/analysis/known-hits'
import { removeLine, saveLine } from '@/core/db/accessors/saved'
import { type ItemKey, lineKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { needLogin } from '@/core/gate/gate'
import { cueNo } from '@/core/labels'
import { isEndless, playsOf, type RepeatCount } from '@/core/settings/repeat'
import { type Settings, useSettings } from '@/core/settings/settings'
import { patchDemo, sel } from '@/scenes/demo'
import { refOf } from '@/transcripts/standard-time'
import { lastBegun } from '@/transcripts/subtitles/cue-search'
import { playInPlace } from '../queue/play-queue'
import { useQueue } from '../queue/scene-queue'
import { completeSaved } from './complete-saved'
import { liveOf, seekQuietlyTo } from './live-transport'
import { useNowPlaying } from './now-playing'
import { savedPlaceOf } from './place'
import { beginAt, heldKey, loadedKey, pausePlayback, resumePlayback } from './playback'
import { usePlayerRun } from './player-run'
import { lineOf, playSavedCue, type SavableView } from './saved-line'

/** What the transport needs of the player's view. A demo view plays the demo world, silently. */
export type TransportView = SavableView & {
  demo: boolean
  cues: readonly StudyCue[]
  cue: StudyCue | null
  playback: {
    playing: boolean
    /** Whether the current line is saved. */
    saved: boolean
    repeat: { on: boolean; count: number | '∞' }
  }
}

/** In "queue" the designed player runs through saved lines; the others play alike. */
export type TransportMode = 'follow' | 'paused' | 'queue'

const setSettings = (patch: Partial<Settings>) => useSettings.getState().set(patch)

const demoCues = (itemKey: ItemKey) =>
  [...(sel.study(itemKey)?.cues ?? [])].sort((a, b) => a.index - b.index)

function showDemoCue({ item }: TransportView, cue: number, playing?: boolean) {
  const { set } = useNowPlaying.getState()
  set(playing === undefined ? { itemKey: item.key, cue } : { itemKey: item.key, cue, playing })
}

function startPass({ playback }: TransportView) {
  const { on, count } = playback.repeat
  usePlayerRun.setState({ pass: on && count !== 1 ? 1 : 0, word: 0 })
}

/** What follows the lines may be there before the sound, and knows no place then. */
const loadedLive = ({ item }: TransportView) => (loadedKey() === item.key ? liveOf(item.key) : null)

const lineOfIndex = ({ cues }: TransportView, index: number) =>
  cues.find(cue => cue.index === index)

function step(view: TransportView, mode: TransportMode, by: -1 | 1) {
  if (mode === 'queue') useQueue.getState().step(by)
  else if (!view.demo) {
    const live = loadedLive(view)
    if (!live) {
      const line = view.cue && lineOfIndex(view, view.cue.index + by)
      if (line) transport.jump(view, mode, line.index)
    } else if (by < 0) live.controller.prev()
    else live.controller.next()
  } else if (view.cue) {
    const indexes = demoCues(view.item.key).map(({ index }) => index)
    const next = indexes[indexes.indexOf(view.cue.index) + by]
    if (next === undefined) return
    showDemoCue(view, next)
    startPass(view)
  }
}

/** Where the user isn't at the line on show, it is that line which they want to hear. */
function startOfShown({ item, cue }: TransportView) {
  const left = savedPlaceOf(item.key)?.cue ?? 0
  return cue && cue.index !== left ? { at: cue.index, isVisit: true } : {}
}

/** The operations behind the player's controls. */
export const transport = {
  setPlaying(view: TransportView, mode: TransportMode, playing: boolean) {
    if (mode === 'queue') useQueue.getState().set({ playing })
    else if (view.demo) {
      if (view.cue) showDemoCue(view, view.cue.index, playing)
    } else if (!playing) pausePlayback()
    else if (loadedKey() === view.item.key) resumePlayback()
    else playInPlace(view.item.key, startOfShown(view))
  },

  prev: (view: TransportView, mode: TransportMode) => step(view, mode, -1),
  next: (view: TransportView, mode: TransportMode) => step(view, mode, 1),

  /** Plays the cue with this index from its begin. */
  jump(view: TransportView, mode: TransportMode, index: number) {
    if (mode === 'queue') return
    if (view.demo) {
      showDemoCue(view, index, true)
      startPass(view)
      return
    }
    const { key } = view.item
    const live = loadedLive(view)
    if (live) {
      live.controller.jump(live.cues.findIndex(cue => cue.index === index))
      return
    }
    const line = lineOfIndex(view, index)
    if (!line || !beginAt(key, line, true)) playInPlace(key, { at: index })
  },

  seek(view: TransportView, mode: TransportMode, ms: number) {
    if (mode === 'queue') return
    if (!view.demo) {
      const { key } = view.item
      if (heldKey() !== key) {
        playInPlace(key, { atMs: ms })
        return
      }
      const line = view.cues[lastBegun(view.cues, ms)]
      const isShown = line && beginAt(key, { index: line.index, begin: ms })
      if (!isShown) seekQuietlyTo(Math.max(0, ms))
      return
    }
    const cues = demoCues(view.item.key).sort((a, b) => a.begin - b.begin)
    const cue = cues[Math.max(0, lastBegun(cues, ms))]
    if (!cue || cue.index === view.cue?.index) return
    showDemoCue(view, cue.index)
    startPass(view)
  },

  /** Plays the current line, also of an item that isn't loaded. */
  replay(view: TransportView, mode: TransportMode) {
    if (!view.demo) {
      const { key } = view.item
      const live = loadedLive(view)
      if (live) live.controller.replay()
      else if (view.cue) playInPlace(key, { at: view.cue.index, isVisit: true })
      return
    }
    startPass(view)
    if (!view.playback.playing) transport.setPlaying(view, mode, true)
  },

  setRepeat(on: boolean, mode: TransportMode) {
    if (mode === 'queue') useQueue.getState().set({ repeat: on })
    else setSettings({ repeat: on })
    usePlayerRun.setState({ pass: on ? 1 : 0 })
  },

  setRepeatCount(count: RepeatCount | 'inf', mode: TransportMode) {
    setSettings({ repeatCount: isEndless(count) ? 'inf' : count })
    if (mode === 'queue') useQueue.getState().set({ repeat: true })
    else setSettings({ repeat: true })
    usePlayerRun.setState(({ pass }) => ({ pass: Math.min(Math.max(pass, 1), playsOf(count)) }))
  },

  setAutoPause: (autoPause: boolean) => setSettings({ autoPause }),
  setSpeed: (speed: number) => setSettings({ speed }),

  /** Saves the current line, or takes it out of the saved ones. */
  toggleSave(view: TransportView) {
    const { cue, item, playback } = view
    if (!cue) return
    if (view.demo) {
      toggleDemoSave(view, cue)
      return
    }
    const key = lineKey(item.key, { startMs: refOf(cue) })
    if (playback.saved) removeLine(db, key)
    else if (!needLogin()) {
      saveLine(db, key, item.key, cue.begin, lineOf(view, cue, key))
      playSavedCue()
      void completeSaved(item.key, cue, key)
    }
  },

  /** Marks a speech point as known, or no longer. */
  toggleKnown(view: TransportView, key: string, isKnown: boolean) {
    if (!key) return
    if (view.demo) {
      const point = { key, kind: 'point' as const, at: new Date().toISOString() }
      patchDemo(world => {
        const others = world.known.filter(other => other.key !== key)
        world.known = isKnown ? [...others, point] : others
      })
    } else setHitKnown(db, key, isKnown)
  },
}

function toggleDemoSave(view: TransportView, cue: StudyCue) {
  const key = `line-${view.item.key}-${cueNo(cue.index)}`
  patchDemo(({ savedLines }) => {
    const saved = savedLines.findIndex(
      ({ source, index, text }) =>
        source.episodeKey === view.item.key && index === cue.index && text !== '',
    )
    if (saved >= 0) savedLines.splice(saved, 1)
    else savedLines.unshift(lineOf(view, cue, key))
  })
}
