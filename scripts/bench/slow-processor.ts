import type { CDPSession, Page } from '@playwright/test'

/** How many times slower than this machine. */
const SLOWDOWN = 4

/** Makes the page's processor that of a slow phone. */
export async function slowProcessor(page: Page): Promise<CDPSession> {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return devtools
}
