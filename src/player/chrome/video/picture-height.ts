import { layout } from '@/design/tokens'
import { useFullHeight } from '@/ui/kit/keyboard-height'
import { usePageTop } from '@/ui/kit/low-window'
import type { PlayerUi } from '../../player-ui'
import { DOCK_HEIGHT } from '../../views/dock-height'
import type { ItemVideo } from './item-video'

/** Of the window's height. */
const MOST = 0.45
/** On a smaller picture nothing can be made out. */
const LEAST = 50

// What has to be seen below the picture: the beginning of the line, and the keys. Drills have more
// of them.
const LISTENING = 124 + DOCK_HEIGHT
const STUDYING = 438

/** How high a video's picture may be; 0 where the line needs all the room there is. */
export function usePictureHeight(video: ItemVideo | null, study: PlayerUi['study']): number {
  const height = useFullHeight()
  const top = usePageTop() + layout.topBar
  if (!video?.hasLines) return MOST * height
  const left = height - top - (study ? STUDYING : LISTENING)
  return left < LEAST ? 0 : Math.min(left, MOST * height)
}
