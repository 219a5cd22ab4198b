import type { Page } from '@playwright/test'
import { openSignedIn } from './sign-in'

// Shows of the test world: one that is heard, with transcripts, one full of colloquial speech, and
// one that is read.

export const RADIO = 'https://radio.example/feed.xml'
export const CHAT = 'https://chat.example/feed.xml'
export const MAGAZINE = 'https://magazine.example/feed.xml'

/** Opens the app as a new user who has subscribed to these. */
export async function openWith(page: Page, ...feeds: string[]): Promise<void> {
  await openSignedIn(page)
  for (const feed of feeds) await page.evaluate(feed => shell.subscribe(feed), feed)
}
