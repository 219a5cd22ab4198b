import type { FeedCardView } from './card'

/** Maximum number of items per show when the feed contains recommendations. */
const PER_SHOW = 5
/** Number of items per recommendation. */
const RATIO = 3

/**
 * Creates a pseudo-random generator (Mulberry32) for numbers from 0 to below 1. The same seed gives
 * the same numbers.
 */
export function seededRandom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), state | 1)
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61)
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32
  }
}

/**
 * Distributes recommendations among the newest items, never two in a row. The remaining ones follow
 * at the end.
 */
export function mixRec(
  items: readonly FeedCardView[],
  recs: readonly FeedCardView[],
  random: () => number,
): FeedCardView[] {
  const listed = limitPerShow(items)
  const waiting = [...recs]
  const mixed: FeedCardView[] = []
  let endsWithRec = false
  for (let start = 0; start < listed.length; start += RATIO) {
    const block = listed.slice(start, start + RATIO)
    const rec = waiting.shift()
    if (rec) {
      const first: number = endsWithRec ? 1 : 0
      const index = first + Math.floor(random() * (block.length + 1 - first))
      endsWithRec = index === block.length
      block.splice(index, 0, rec)
    } else {
      endsWithRec = false
    }
    mixed.push(...block)
  }
  return [...mixed, ...waiting]
}

function limitPerShow(items: readonly FeedCardView[]): FeedCardView[] {
  const counts = new Map<string, number>()
  return items.filter(({ showKey }) => {
    const count = (counts.get(showKey) ?? 0) + 1
    counts.set(showKey, count)
    return count <= PER_SHOW
  })
}
