import { button } from './button'
import { CHAT, openWith } from './shows'
import { expect, type Page, test } from './test'

/**
 * Sends AI requests to the fake service of `tests/world/`, since the test server can't explain
 * lines.
 */
const answerFromWorld = (page: Page) =>
  page.route('/ai/v1/*', async route => {
    const { pathname, origin } = new URL(route.request().url())
    const address = encodeURIComponent(`https://explainer.example${pathname}`)
    await route.fulfill({ response: await route.fetch({ url: `${origin}/relay?url=${address}` }) })
  })

test('the AI service explains a line, and the user can report a mistake', async ({ page }) => {
  // The first page that needs the dictionary loads all of it.
  test.slow()
  await openWith(page, CHAT)
  await page.evaluate(id => nav.go('H21', { id, at: '1' }), `rss:${CHAT}#promise`)
  const line = page.getByTestId('sentence.card')
  await expect(line).toContainText('002')

  await button(page, '更多').click()
  await button(page, '让 AI 讲这句，测试中，暂不可用').click()
  await expect(page.getByText('AI 讲解测试中，暂不可用')).toBeVisible()
  await page.evaluate(() => shell.tryOut('aiExplain'))
  await page.keyboard.press('Escape')

  await page.route('/ai/v1/*', route => route.abort())
  await button(page, '更多').click()
  await button(page, '让 AI 讲这句').click()
  const sheet = page.getByRole('dialog', { name: 'AI 讲解' })
  await expect(sheet).toContainText('连不上 AI 服务，请检查网络后再试')
  await answerFromWorld(page)
  await button(page, '再试一次').click()
  await expect(sheet).toContainText('“ほんまに行くんや。”和“でも雨が降るんちゃう？”之间')
  await expect(sheet).toContainText('めっち')
  await button(page, '讲得不对').click()
  await button(page, '漏了要点').click()
  await expect(sheet).toContainText('已反馈')
  await page.keyboard.press('Escape')
  await expect(sheet).toBeHidden()

  await button(page, '摊开全文').click()
  await expect(page.getByTestId('transcript.line')).toHaveCount(10)
  await page.getByRole('button', { name: /^003/ }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '让 AI 讲', exact: true }).click()
  await expect(sheet).toContainText('之间说的是“でも雨が降るんちゃう？”')
  await button(page, '收起 AI 讲解').click()
  await expect(sheet).toBeHidden()

  // The answer is cached.
  await page.unrouteAll()
  await page.reload()
  await expect(line).toContainText('002')
  await page.evaluate(() => shell.tryOut('aiExplain'))
  await button(page, '更多').click()
  await button(page, '让 AI 讲这句').click()
  await expect(sheet).toContainText('朋友之间这样说。')
  await button(page, '收起 AI 讲解').click()
  await expect(sheet).toBeHidden()
})
