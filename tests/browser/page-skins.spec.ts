import { expect, type Page, test } from './test'

async function open(page: Page, section: string) {
  await page.goto('/dev/page-skins')
  await page.getByRole('button', { name: section, exact: true }).click()
}

test('a picture in an article keeps its aspect ratio, and takes no space if it can’t be loaded', async ({
  page,
}) => {
  await open(page, 'article')
  const changing = page.getByTestId('changing')
  await expect(changing.getByTestId('article.figure')).toHaveCount(0)
  await page.getByRole('button', { name: '换一张图' }).click()
  const figure = changing.getByTestId('article.figure')
  await expect
    .poll(async () => {
      const { width, height } = (await figure.boundingBox())!
      return width / height
    })
    .toBeCloseTo(358 / 201, 2)
  await page.getByRole('button', { name: '换一张图' }).click()
  await expect(figure).toHaveCount(0)
})

test('a description stays folded when it is translated', async ({ page }) => {
  await page.setViewportSize({ width: 180, height: 852 })
  await open(page, 'episode')
  const description = page.getByRole('group', { name: '简介' })
  const unfolded = (await description.boundingBox())!.height
  await description.getByRole('button', { name: '收起' }).click()
  expect((await description.boundingBox())!.height).toBeLessThan(unfolded)
  await description.getByRole('button', { name: '看中文' }).click()
  await expect(description.getByRole('button', { name: '展开' })).toBeVisible()
})

test('a sentence being studied shows its Chinese line when it is asked for', async ({ page }) => {
  await open(page, 'study')
  const chinese = page.getByText('往浴池里一泡，工作上的事就全忘光了。')
  await expect(page.getByRole('button', { name: 'ゆぶねに' })).toBeVisible()
  await page.getByRole('button', { name: '点一下看中文' }).click()
  await expect(page.getByRole('button', { name: '点一下看中文' })).toHaveCount(0)
  await expect(chinese).toBeVisible()
})
