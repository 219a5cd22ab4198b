import type { Page } from './test'

type Lab = 'feeds' | 'library' | 'platform' | 'playback' | 'text' | 'text-lines' | 'tokenizer'

/**
 * Opens a developer page that exposes a part of the app to `page.evaluate`, and waits until tests
 * can use it. Each is in `src/dev/labs/`.
 */
export async function openLab(page: Page, name: Lab): Promise<void> {
  await page.goto(`/dev/${name}`)
  await page.getByTestId('lab-ready').waitFor()
}
