import { layout } from '@/design/tokens'
import type { TipAnchor } from '@/nav/tip-store'

const WIDTH = 280
const GAP = 8

type Size = { width: number; height: number }

/**
 * Returns the position of an explanation's bubble: centred below its anchor, shifted to stay on the
 * page, or above the anchor if there is no space below.
 */
export function tipPlace(anchor: TipAnchor, bubbleHeight: number, window: Size, side: number) {
  const width = Math.min(WIDTH, window.width - 2 * side)
  const centred = Math.max(side, anchor.x + anchor.width / 2 - width / 2)
  const left = Math.min(centred, window.width - side - width)
  const below = anchor.y + anchor.height + GAP
  const above = anchor.y - GAP - bubbleHeight
  const fits = below + bubbleHeight <= window.height - layout.homeBottom
  return { left, width, top: fits || above < layout.statusTop ? below : above }
}
