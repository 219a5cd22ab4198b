import type { Page } from '@playwright/test'
import { openSignedIn } from './sign-in'

// Feeds of the test world: a podcast with transcripts, a podcast full of colloquial speech, and a
// magazine with articles.

export const RADIO = 'https://radio.example/feed.xml'
export const CHAT = 'https://chat.example/feed.xml'
export const MAGAZINE = 'https://magazine.example/feed.xml'

/** A publisher with a feed for every name: `/feed.xml?show=…`. */
export const STUDIO = 'https://studio.example'

/**
 * Changes a show of the studio, such as to `episodes=5` (`tests/world/studio.ts`). The studio
 * remembers it, so each test needs its own show.
 */
export const changeShow = (page: Page, show: string, state: string) =>
  page.request.get(`/relay?url=${encodeURIComponent(`${STUDIO}/change?show=${show}&${state}`)}`)

/** Opens the app as a new user who has subscribed to these feeds. */
export async function openWith(page: Page, ...feeds: string[]): Promise<void> {
  await openSignedIn(page)
  for (const feed of feeds) await page.evaluate(feed => shell.subscribe(feed), feed)
}
