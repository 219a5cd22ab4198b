import { expect, type Page, test } from '@playwright/test'
import { signIn, tabs } from './sign-in'

test.describe.configure({ timeout: 60_000 })

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).locator('visible=true').first()
const book = (page: Page, name: string) => page.getByRole('radio', { name })

const RADIO = 'https://radio.example/feed.xml'

/** The player, at a line of an episode. */
async function openLine(page: Page, at: string): Promise<void> {
  await page.goto('/')
  await signIn(page, 'riku@mail.example')
  await page.evaluate(feed => shell.subscribe(feed), RADIO)
  await page.evaluate(([id, at]) => nav.go('H22', { id, at }), [`rss:${RADIO}#up`, at] as const)
  await page.getByTestId('sentence.card').waitFor()
}

test('what was saved in the player is found, studied and given up', async ({ page }) => {
  await openLine(page, '4')
  await button(page, '收藏').click()
  await expect(button(page, '已收藏')).toBeVisible()
  await page.evaluate(() => nav.toRoot('H42'))
  await expect(page.getByText('喜欢的内容')).toBeVisible()

  await book(page, '句子').click()
  const lines = page.getByRole('group', { name: '新收的句子' })
  await expect(page.getByText('新收的 1 句')).toBeVisible()
  await lines.getByRole('button').first().click({ delay: 700 })
  await page.getByText('取消收藏', { exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '取消收藏' }).last().click()
  await expect(page.getByText('新收的 1 句')).toBeHidden()
})

test('lists are made, named and removed', async ({ page }) => {
  await page.goto('/')
  await signIn(page, 'tomo@mail.example')
  await tabs(page).getByRole('tab', { name: '收藏' }).click()
  await button(page, '新建列表').click()
  await page.getByRole('textbox', { name: '列表名' }).fill('路上听')
  await button(page, '好').click()
  await expect(page.getByText('还没有内容')).toBeVisible()
  await button(page, '列表菜单').click()
  await page.getByText('删除列表', { exact: true }).click()
  await button(page, '删除列表').click()
  await expect(page.getByText('路上听')).toBeHidden()
  await expect(page.getByText('喜欢的内容')).toBeVisible()
})
