import type { FeedItem } from '@/core/db/parsed-feed'

const MIN_NUMBERED = 3
const MIN_STEPS = 2
const REVERSED_SHARE = 0.9

/**
 * Removes the episode numbers of feeds that count from the newest episode back, because these
 * change with each new episode.
 */
export function dropReversedEpisodes(items: FeedItem[]): FeedItem[] {
  const numbered = items
    .flatMap(({ publishedAt, episode }) =>
      publishedAt === undefined || episode === undefined ? [] : [{ publishedAt, episode }],
    )
    .sort((a, b) => a.publishedAt - b.publishedAt)
  if (numbered.length < MIN_NUMBERED) return items

  let steps = 0
  let backwards = 0
  for (const [index, later] of numbered.entries()) {
    const earlier = numbered[index - 1]
    if (!earlier || earlier.publishedAt === later.publishedAt) continue
    steps++
    if (later.episode < earlier.episode) backwards++
  }
  if (steps < MIN_STEPS || backwards / steps < REVERSED_SHARE) return items
  return items.map(({ episode, ...item }) => item)
}
