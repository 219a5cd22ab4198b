import { expect, test } from '@playwright/test'

test('an address that leads nowhere opens the app', async ({ page }) => {
  await page.goto('/no/such/page')
  await expect(page.getByTestId('opening')).toBeVisible()
  await expect(page).toHaveURL('/')
})

test('a second tab waits until the first is closed, and then opens', async ({ context }) => {
  const first = await context.newPage()
  await first.goto('/')
  await expect(first.getByTestId('opening')).toBeVisible()

  const second = await context.newPage()
  await second.goto('/')
  await expect(second.getByRole('alert')).toContainText('已经在别的标签页打开')
  await first.close()
  await expect(second.getByTestId('opening')).toBeVisible()
})

test('a reload does not take the old page for another tab', async ({ page }) => {
  await page.goto('/')
  for (let round = 0; round < 3; round++) {
    await page.reload()
    await expect(page.getByTestId('opening').or(page.getByRole('alert'))).toBeVisible()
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
  await expect(page.getByTestId('opening')).toBeVisible()
  await page.reload()
  await expect(page.getByTestId('opening')).toBeVisible()
})
