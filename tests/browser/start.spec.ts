import { expect, type Page, test } from '@playwright/test'

const welcome = (page: Page) => page.getByText('你在学什么？')

test('an address that leads nowhere opens the app', async ({ page }) => {
  await page.goto('/no/such/page')
  await expect(welcome(page)).toBeVisible()
})

test('a new user is asked what they study, and the answer stays', async ({ page }) => {
  const telling = page.waitForRequest('**/insights/v1/event')
  await page.goto('/')
  await page.getByRole('radio', { name: 'Français' }).click()
  await page.getByText('母语').click()
  await page.getByRole('dialog').getByRole('radio', { name: '繁體中文' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await (await telling).response())?.ok()).toBe(true)

  await page.reload()
  await expect(page.getByRole('radio', { name: 'Français' })).toBeChecked()
  await expect(page.getByText('繁體中文').last()).toBeVisible()
  await page.getByText('登录 / 注册').click()
  await expect(page).toHaveURL('/login')
  await page.keyboard.press('Escape')
  await expect(welcome(page)).toBeVisible()
})

test('a phone that speaks Japanese is offered English', async ({ browser, baseURL }) => {
  const context = await browser.newContext({ baseURL, locale: 'ja-JP' })
  const page = await context.newPage()
  await page.goto('/onboarding')
  await expect(page.getByRole('radio', { name: 'English' })).toBeChecked()
  await context.close()
})

test('settings that cannot be read keep nobody out', async ({ page }) => {
  await page.goto('/dev/platform')
  await page.getByTestId('lab-ready').waitFor()
  await page.evaluate(async () => {
    await lab.files.load()
    for (const name of ['settings.json', 'settings.copy.json'])
      await lab.files.write(`${lab.files.documentsDir}/${name}`, '{"v":')
  })
  await page.goto('/')
  await expect(page).toHaveURL('/today')
  await expect(page.getByText('欢迎回来')).toBeVisible()
})

test('a second tab waits until the first is closed, and then opens', async ({ context }) => {
  const first = await context.newPage()
  await first.goto('/')
  await expect(welcome(first)).toBeVisible()

  const second = await context.newPage()
  await second.goto('/')
  await expect(second.getByRole('alert')).toContainText('已经在别的标签页打开')
  await first.close()
  await expect(welcome(second)).toBeVisible()
})

test('a reload does not take the old page for another tab', async ({ page }) => {
  await page.goto('/')
  for (let round = 0; round < 3; round++) {
    await page.reload()
    await expect(welcome(page).or(page.getByRole('alert'))).toBeVisible()
    await expect(page.getByRole('alert')).toBeHidden()
  }
})

const REFUSALS = [
  { what: 'IndexedDB', path: 'indexedDB', says: '浏览器不让保存数据' },
  {
    what: 'the features of a secure page',
    path: 'navigator.locks',
    says: '这个地址存不了学习数据',
  },
]

for (const { what, path, says } of REFUSALS) {
  test(`a browser without ${what} is told so`, async ({ page }) => {
    await page.addInitScript(path => {
      const name = path.split('.').at(-1) as string
      const owner = path.startsWith('navigator') ? Navigator.prototype : window
      Object.defineProperty(owner, name, { value: undefined })
    }, path)
    await page.goto('/')
    await expect(page.getByRole('alert')).toContainText(says)
  })
}

test('a failed upgrade of the database says why', async ({ page }) => {
  await page.goto('/dev/platform')
  await page.getByTestId('lab-ready').waitFor()
  await page.evaluate(async () => {
    await lab.databases.load('tavolin.db')
    lab.databases.open('tavolin.db').exec('CREATE TABLE sources (key TEXT)')
    await lab.databases.saved()
  })
  await page.goto('/')
  await expect(page.getByRole('alert')).toContainText('数据库升级失败')
  await expect(page.getByRole('alert')).toContainText('sources')
})

test('a damaged database is kept aside, and the app starts anew', async ({ page }) => {
  await page.goto('/dev/platform')
  await page.getByTestId('lab-ready').waitFor()
  await page.evaluate(async () => {
    await lab.databases.load('tavolin.db')
    lab.databases.open('tavolin.db').exec('CREATE TABLE notes (text TEXT)')
    await lab.databases.saved()
  })
  await page.goto('/dev/nothing')
  await page.evaluate(
    () =>
      new Promise<void>(resolve => {
        const opening = indexedDB.open('databases')
        opening.onsuccess = () => {
          const writing = opening.result.transaction('pages', 'readwrite')
          const cursor = writing.objectStore('pages').openCursor()
          cursor.onsuccess = () => cursor.result?.update(new Uint8Array(8192))
          writing.oncomplete = () => {
            opening.result.close()
            resolve()
          }
        }
      }),
  )

  await page.goto('/')
  await expect(page.getByRole('alert')).toContainText('学习数据打不开了')
  await page.getByRole('button', { name: '另存一份，重新开始' }).click()
  await expect(welcome(page)).toBeVisible()
  await page.reload()
  await expect(welcome(page)).toBeVisible()
})
