import { button } from './button'
import { openSignedIn } from './sign-in'
import { expect, test } from './test'

test('the URL of an example show leads to its episodes, speech points and quick review', async ({
  page,
}) => {
  await openSignedIn(page)
  await page.goto('/source/yurutto')
  await expect(page.getByRole('img', { name: '示例数据' })).toBeVisible()
  await page.getByRole('link', { name: /関西弁で誘われたら/ }).click()
  await expect(page).toHaveURL('/episode/ep128')
  await button(page, '口语点 47').click()
  await expect(page).toHaveURL('/points/ep128')
  await button(page, /^速刷 18 个/).click()
  await expect(page).toHaveURL(/\/quick\/ep128/)
  await expect(page.getByTestId('screen.H28')).toContainText('07/18')
})

test('a user can open an example article, and look up a word in it', async ({ page }) => {
  await openSignedIn(page)
  await page.goto('/article/sento')
  await button(page, /^ゆぶね/).click()
  await expect(page.getByRole('dialog')).toContainText('浴缸')
})
