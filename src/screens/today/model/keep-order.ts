import type { FeedCardView } from './card'

/**
 * Merges new cards into the feed's order. Everything up to the last card that was seen keeps its
 * position, including cards that are hidden now. New cards follow below.
 */
export function keepOrder(
  order: readonly string[],
  seen: ReadonlySet<string>,
  cards: readonly FeedCardView[],
): string[] {
  const fixed = order.slice(0, order.findLastIndex(key => seen.has(key)) + 1)
  const fixedKeys = new Set(fixed)
  return [...fixed, ...cards.flatMap(({ key }) => (fixedKeys.has(key) ? [] : key))]
}
