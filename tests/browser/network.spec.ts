import { expect, test } from '@playwright/test'

for (const [type, onWifi] of [
  ['wifi', true],
  ['ethernet', true],
  ['cellular', false],
  ['none', null],
  [undefined, null],
] as const) {
  test(`a device whose connection is "${type}" is on Wi-Fi: ${onWifi}`, async ({ page }) => {
    await page.addInitScript(connection => {
      Object.defineProperty(navigator, 'connection', { value: connection })
    }, type && { type })
    await page.goto('/dev/platform')
    await page.getByTestId('lab-ready').waitFor()
    expect(await page.evaluate(() => lab.network.onWifi())).toBe(onWifi)
  })
}
