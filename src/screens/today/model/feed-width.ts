import { useWindowDimensions } from 'react-native'
import { COLUMN, useColumnSide } from '@/ui/kit/column'

/** What the list and each of its cards keep free on both sides. */
const LIST_SIDES = 2 * 5
const CARD_SIDES = 2 * 3
/** About how wide a card is, where there is room for more than three. */
const CARD = 180

/** The columns of the feed, and how wide a card in them is. */
export function useFeedColumns() {
  const side = useColumnSide(COLUMN.feed)
  const width = useWindowDimensions().width - 2 * side - LIST_SIDES
  const columns = Math.max(3, Math.round(width / (CARD + CARD_SIDES)))
  return { side, columns, w: Math.floor(width / columns) - CARD_SIDES }
}
