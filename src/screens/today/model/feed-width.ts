import { useWindowDimensions } from 'react-native'

/** The room beside and between the cards of a feed. */
const FEEDS = {
  /** The list's sides are 5, those of a card 3. */
  live: { columns: 3, room: 2 * 5 + 3 * 2 * 3 },
  demo: { columns: 2, room: 2 * 16 + 12 },
}

/** How wide a card is. */
export function useFeedWidth(feed: keyof typeof FEEDS): number {
  const { columns, room } = FEEDS[feed]
  return Math.floor((useWindowDimensions().width - room) / columns)
}
