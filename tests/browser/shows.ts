import type { Page } from '@playwright/test'
import { openSignedIn } from './sign-in'

// Feeds of the test world: a podcast with transcripts, a podcast full of colloquial speech, and a
// magazine with articles.

export const RADIO = 'https://radio.example/feed.xml'
export const CHAT = 'https://chat.example/feed.xml'
export const MAGAZINE = 'https://magazine.example/feed.xml'

/** Opens the app as a new user who has subscribed to these feeds. */
export async function openWith(page: Page, ...feeds: string[]): Promise<void> {
  await openSignedIn(page)
  for (const feed of feeds) await page.evaluate(feed => shell.subscribe(feed), feed)
}
