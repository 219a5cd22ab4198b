import type { Page } from '@playwright/test'
import { openLab } from '../../tests/browser/open-lab'
import { studioFeed } from '../../tests/world/studio'
import { median } from './median'
import type { BenchRow } from './types'

const ROUNDS = 15

/** Parses a podcast of 1,000 episodes into the app's format, compared with the XML parser alone. */
export async function benchFeeds(page: Page): Promise<BenchRow[]> {
  await openLab(page, 'feeds')
  const text = studioFeed({ show: 'bench', episodes: 1000 })
  const rounds = await page.evaluate(measure, { text, rounds: ROUNDS })
  const ours = median(rounds.map(round => round.ours))
  const bare = median(rounds.map(round => round.bare))
  return [{ name: 'feed of 1,000 items read, to the bare parser', ours, bare, maxRatio: 1.5 }]
}

/** Runs in the page, so it can only use what is inside it. */
function measure({ text, rounds }: { text: string; rounds: number }) {
  return Array.from({ length: rounds }, () => {
    const start = performance.now()
    feeds.parseFeed(text)
    const middle = performance.now()
    feeds.parseBare(text)
    return { ours: middle - start, bare: performance.now() - middle }
  })
}
