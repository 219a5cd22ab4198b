import { hold } from './hold'
import { expect, type Locator, type Page, test } from './test'

// Each test has to load the fonts itself.
test.use({ reuseContext: false })

async function open(page: Page): Promise<Locator> {
  await page.goto('/dev/look')
  await page.getByRole('button', { name: 'sentences' }).click()
  return page.getByTestId('ruby.sentence').first()
}

/**
 * Returns how many pixels the highlight box is off its phrase, which is given by its first and last
 * word.
 */
const highlightOffset = (sentence: Locator, first: string, last: string) =>
  sentence.evaluate(
    (view, [first, last]) => {
      const box = view.querySelector('[data-testid="sense.box"]')!.getBoundingClientRect()
      const words = [...view.querySelectorAll('[data-testid=sb-block]')]
      const from = words.find(word => word.textContent!.startsWith(first!))!.getBoundingClientRect()
      const to = words
        .findLast(word => word.textContent!.startsWith(last!))!
        .getBoundingClientRect()
      const [left, right, top] = [from.left - box.left, box.right - to.right, from.top - box.top]
      return Math.max(Math.abs(left - 4), Math.abs(right - 4), Math.abs(top - 3))
    },
    [first, last],
  )

test('the highlight box follows the spoken phrase, and adapts to a new width', async ({ page }) => {
  const sentence = await open(page)
  for (const { taps, first, last } of [
    { taps: 0, first: 'ともだち', last: 'と' },
    { taps: 1, first: 'コーヒー', last: '、' },
    { taps: 3, first: 'きゅうに', last: 'が' },
    { taps: 3, first: 'ふって', last: '。' },
  ]) {
    for (let tap = 0; tap < taps; tap++) {
      await page.getByTestId('next-word').click({ position: { x: 2, y: 2 } })
    }
    await expect.poll(() => highlightOffset(sentence, first, last)).toBeLessThan(1)
  }
  await page.setViewportSize({ width: 700, height: 852 })
  await expect.poll(() => highlightOffset(sentence, 'ふって', '。')).toBeLessThan(1)
})

test('the highlight box stays on its phrase if the fonts load late', async ({ page }) => {
  const release = await hold(page, '**/*.woff2')
  // Wide enough for a single row, so that the sentence keeps its size while its words change
  // theirs.
  await page.setViewportSize({ width: 1600, height: 852 })
  const sentence = await open(page)
  await page.getByTestId('next-word').click({ position: { x: 2, y: 2 } })
  await expect(sentence.getByTestId('sense.box')).toBeVisible()
  release()
  await page.waitForFunction(() => document.fonts.status === 'loaded')
  await expect.poll(() => highlightOffset(sentence, 'コーヒー', '、')).toBeLessThan(1)
})

test('rows keep their place while a sentence is followed word by word', async ({ page }) => {
  await open(page)
  const sentence = page.getByTestId('ruby.sentence').nth(2)
  const tops = () =>
    sentence
      .getByTestId('sb-top')
      .evaluateAll(words => words.map(word => word.getBoundingClientRect().top))
  const before = await tops()
  await expect(sentence.getByText('雨')).toHaveCount(0)
  for (let tap = 0; tap < 4; tap++) {
    await page.getByTestId('next-word').click({ position: { x: 2, y: 2 } })
  }
  await expect(sentence.getByText('雨')).toHaveCount(1)
  expect(await tops()).toEqual(before)
})
