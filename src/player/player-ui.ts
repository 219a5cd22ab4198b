import { createStore } from '@/core/state/create-store'
import type { ScreenCode } from '@/nav/codes'
import type { TransportMode } from '@/playback/core/transport'
import type { PlayerKind } from './types'

// What the player screen shows of an item, apart from how it plays.

export type StudyKind = 'practice' | 'dictation' | 'shadow'

/** What can lie over the player; one thing at a time. */
export type PlayerOverlay =
  | 'modes'
  | 'picker'
  | 'speed'
  | 'subs'
  | 'lookup'
  | 'appearance'
  | 'more'
  /** Asks whether to stop the transcription. */
  | 'confirm'
  /** The menu of a transcript line. */
  | 'menu'

export type PlayerUi = {
  /** "paused" when the user stopped at a line to look at it. */
  mode: TransportMode
  view: 'listen' | 'transcript'
  overlay: PlayerOverlay | null
  /** The Chinese line is covered. */
  masked: boolean
  /** That of the current line can be seen for now. */
  revealZh: boolean
  lookupWord: string | null
  /** The line and the block of it where that word stands; null where only its text is known. */
  lookupPlace: { line: number; block: number } | null
  /** The line whose menu is open. */
  menuCue: number | null
  /** The speech point that is unfolded: -1 for none, null as the listen view sees fit. */
  expanded: number | null
  /** What is shown in place of the listen view. */
  study: StudyKind | null
  /** The user stopped the transcription. */
  transcriptStopped: boolean
}

export type PlayerUiState = PlayerUi & {
  /** The player screen that the state belongs to. */
  owner?: string
  set(patch: Partial<PlayerUi>): void
}

export const PLAYER_UI_DEFAULT: PlayerUi = {
  mode: 'follow',
  view: 'listen',
  overlay: null,
  masked: false,
  revealZh: false,
  lookupWord: null,
  lookupPlace: null,
  menuCue: null,
  expanded: null,
  study: null,
  transcriptStopped: false,
}

export const usePlayerUi = createStore<PlayerUiState>('playerUi', set => ({
  ...PLAYER_UI_DEFAULT,
  set: patch => set(patch),
}))

type Shown = { code: ScreenCode; also?: readonly ScreenCode[] }

type Context = {
  kind: PlayerKind
  hasTranscript: boolean
  /** In the light theme. */
  light: boolean
}

/** The designed screen that the state looks like. */
export function screenOf(ui: PlayerUi, { kind, hasTranscript, light }: Context): Shown {
  const { overlay } = ui
  if (overlay === 'confirm') return { code: 'H63' }
  if (overlay === 'speed') return { code: 'H37' }
  if (!hasTranscript) {
    if (overlay === 'appearance') return { code: 'H18' }
    return { code: ui.transcriptStopped ? 'H63b' : 'H05' }
  }
  if (ui.study === 'practice') return { code: 'H66' }
  if (ui.study === 'dictation') return { code: 'H67' }
  if (ui.view === 'transcript') return { code: overlay === 'menu' ? 'H17' : 'H23' }

  const isLocalVideo = kind === 'local-video'
  if (overlay === 'lookup') return { code: 'H07' }
  if (overlay === 'appearance') return { code: 'H18' }
  if (overlay === 'picker') return { code: 'H36' }
  if (overlay === 'subs' && isLocalVideo) return { code: 'H34' }
  if (overlay === 'modes') return { code: 'H65' }

  if (ui.mode === 'queue') return { code: 'H24' }
  if (ui.mode === 'paused') {
    if (isLocalVideo) return { code: 'H22', also: ['H33'] }
    return light ? { code: 'H22', also: ['H69'] } : { code: 'H22' }
  }
  if (ui.masked) return { code: 'H38' }
  return { code: isLocalVideo ? 'H33' : 'H21' }
}

const PATCHES: { readonly [Code in ScreenCode]?: Partial<PlayerUi> } = {
  H21: { mode: 'follow', masked: false },
  H33: { mode: 'follow', masked: false },
  H22: { mode: 'paused' },
  H69: { mode: 'paused' },
  H24: { mode: 'queue' },
  H36: { overlay: 'picker' },
  H37: { overlay: 'speed' },
  H38: { mode: 'follow', masked: true, revealZh: false },
  H34: { overlay: 'subs' },
  H07: { mode: 'paused', overlay: 'lookup' },
  H18: { overlay: 'appearance' },
  H65: { overlay: 'modes' },
  H66: { study: 'practice' },
  H67: { study: 'dictation' },
  H23: { view: 'transcript' },
  H17: { view: 'transcript', overlay: 'menu' },
  H05: { transcriptStopped: false },
  H63: { overlay: 'confirm' },
  H63b: { transcriptStopped: true },
}

/** What to change for the player to show a code; null for one that isn't the player's. */
export function uiOfCode(code: ScreenCode): Partial<PlayerUi> | null {
  const patch = PATCHES[code]
  return patch ? { view: 'listen', overlay: null, study: null, ...patch } : null
}
