import type { PlayerUi } from '../player-ui'
import type { PlayerProps } from '../types'

/** Whether the full transcript is shown instead of the current line. */
export const isTranscriptOpen = ({ view, ui }: Pick<PlayerProps, 'view' | 'ui'>): boolean =>
  ui.view === 'transcript' && view.hasTranscript

/** Whether a sheet covers most of the player. The dock is hidden then. */
export const isBehindSheet = ({ overlay }: PlayerUi): boolean =>
  overlay === 'lookup' || overlay === 'appearance'

/** Whether the line's explanations are shown. */
export const isExplaining = (ui: PlayerUi): boolean => ui.mode !== 'follow' && !isBehindSheet(ui)

/** Whether the current step of the flow hides the subtitles. */
export const hidesSubtitles = ({ ui, modes }: Pick<PlayerProps, 'ui' | 'modes'>): boolean =>
  modes.flow.subs === 'none' && !isBehindSheet(ui)
