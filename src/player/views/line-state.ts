import type { PlayerUi } from '../player-ui'
import type { PlayerProps } from '../types'

/** A sheet covers most of the player, and the dock is away. */
export const isBehindSheet = ({ overlay }: PlayerUi): boolean =>
  overlay === 'lookup' || overlay === 'appearance'

/** The line is explained below its words. */
export const isExplaining = (ui: PlayerUi): boolean => ui.mode !== 'follow' && !isBehindSheet(ui)

/** The running flow has the user hear the line only. */
export const isHeardOnly = ({ ui, modes }: Pick<PlayerProps, 'ui' | 'modes'>): boolean =>
  modes.flow.subs === 'none' && !isBehindSheet(ui)
