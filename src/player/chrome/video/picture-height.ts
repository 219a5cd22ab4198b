import { layout } from '@/design/tokens'
import { useFullHeight } from '@/ui/kit/keyboard-height'
import { usePageTop } from '@/ui/kit/low-window'
import type { PlayerUi } from '../../player-ui'
import { DOCK_HEIGHT } from '../../views/dock-height'
import type { ItemVideo } from './item-video'

/** Maximum share of the window's height. */
const MOST = 0.45
/** Minimum height in design pixels: on a smaller picture, nothing can be made out. */
const LEAST = 50

// Height needed below the picture: for the beginning of the line and for the controls, of which
// drills have more.
const LISTENING = 124 + DOCK_HEIGHT
const STUDYING = 438

/** Returns the maximum height of a video's picture, or 0 if the line needs all the space. */
export function usePictureHeight(video: ItemVideo | null, study: PlayerUi['study']): number {
  const height = useFullHeight()
  const top = usePageTop() + layout.topBar
  if (!video?.hasLines) return MOST * height
  const left = height - top - (study ? STUDYING : LISTENING)
  return left < LEAST ? 0 : Math.min(left, MOST * height)
}
