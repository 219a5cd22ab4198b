import type { Page } from './test'

/** Ends the page's process, as a crash does, and closes its tab. */
export async function killPage(page: Page): Promise<void> {
  const crashed = page.waitForEvent('crash')
  const devtools = await page.context().newCDPSession(page)
  devtools.send('Page.crash').catch(() => {})
  await crashed
  await page.close()
}
