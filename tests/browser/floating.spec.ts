import { button } from './button'
import { openWith, RADIO } from './shows'
import { expect, type Page, test } from './test'

const EPISODE = `rss:${RADIO}#up`
const TITLE = '階段をのぼる'

async function pressInMenu(page: Page, name: string) {
  await button(page, '更多').click()
  await button(page, name).click()
}

/** Opens the floating subtitles. Playwright sees their window as another page. */
async function openWindow(page: Page) {
  const [opened] = await Promise.all([
    page.context().waitForEvent('page'),
    pressInMenu(page, '悬浮字幕'),
  ])
  return opened
}

test('the floating subtitles follow playback, until they are closed in their window or in the app', async ({
  page,
}) => {
  await openWith(page, RADIO)
  await page.evaluate(id => nav.go('H21', { id }), EPISODE)
  await page.getByTestId('sentence.card').waitFor()
  const small = await openWindow(page)
  const line = small.getByRole('button')
  const first = await line.textContent()
  await expect(line).not.toHaveText(first!)

  await page.evaluate(() => nav.back())
  await expect(page.getByTestId('sentence.card')).toBeHidden()
  await line.click()
  await expect(page.getByTestId('sentence.card')).toBeVisible()

  await small.close()
  const again = await openWindow(page)
  await expect(again.getByRole('button')).not.toHaveText(TITLE)
  // During dictation, the window must not show the line either.
  await page.evaluate(id => nav.go('H21', { id, study: 'dictation' }), EPISODE)
  await expect(again.getByRole('button')).toHaveText(TITLE)
  await page.evaluate(() => nav.back())
  await pressInMenu(page, '悬浮字幕，已开，点了关掉')
  await expect.poll(() => again.isClosed()).toBe(true)
})
