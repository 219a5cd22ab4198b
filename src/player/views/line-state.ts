import type { PlayerUi } from '../player-ui'

/** A sheet covers most of the player, and the dock is away. */
export const isBehindSheet = ({ overlay }: PlayerUi): boolean =>
  overlay === 'lookup' || overlay === 'appearance'

/** The line is explained below its words. */
export const isExplaining = (ui: PlayerUi): boolean => ui.mode !== 'follow' && !isBehindSheet(ui)
