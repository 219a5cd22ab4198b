import { button } from './button'
import { expect, type Page } from './test'

/** Stays at that line of a playing episode. A slow machine has heard more lines by then. */
export async function backToLine(page: Page, text: string): Promise<void> {
  await button(page, '自动暂停').press('Enter')
  const line = page.getByTestId('sentence.card')
  await expect(async () => {
    if (!(await line.textContent())?.includes(text)) await button(page, '上一句').press('Enter')
    await expect(line).toContainText(text, { timeout: 1000 })
  }).toPass()
}
