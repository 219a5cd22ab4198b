import type { Page } from '@playwright/test'

/** Keeps back what the page asks for at these addresses, until the function that it gives is called. */
export async function hold(page: Page, addresses: string | RegExp): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  await page.route(addresses, async route => {
    await released
    await route.continue()
  })
  return release
}
