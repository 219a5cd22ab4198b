import type { FeedCardView } from './card'

/**
 * The new order of a feed. Everything down to the last card that was seen keeps its place, also the
 * place of a card that is hidden for now; what is new comes below.
 */
export function keepOrder(
  order: readonly string[],
  seen: ReadonlySet<string>,
  cards: readonly FeedCardView[],
): string[] {
  const standing = order.slice(0, order.findLastIndex(key => seen.has(key)) + 1)
  const isStanding = new Set(standing)
  return [...standing, ...cards.flatMap(({ key }) => (isStanding.has(key) ? [] : key))]
}
