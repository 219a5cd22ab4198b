import { button } from './button'
import { expect, type Page } from './test'

/** In the paused player: a slow machine hears more lines until it is paused. */
export async function backToLine(page: Page, text: string): Promise<void> {
  const line = page.getByTestId('sentence.card')
  await expect(async () => {
    if (!(await line.textContent())?.includes(text)) await button(page, '上一句').press('Enter')
    await expect(line).toContainText(text, { timeout: 1000 })
  }).toPass()
}
