import { expect, type Page, test } from '@playwright/test'

const open = async (page: Page) => {
  await page.goto('/dev/feeds')
  await page.getByTestId('lab-ready').waitFor()
}

const firstLine = '台風が近づく朝、港には人の声がなかった。'

test('fetches the text of an article when the network is there, and keeps it', async ({
  page,
  context,
}) => {
  await open(page)
  const key = await page.evaluate(() =>
    feeds.subscribeByUrl(feeds.db, 'https://magazine.example/feed.xml'),
  )
  /** Of the article whose address ends so: what can be shown at once, and then. */
  const read = (path: string) =>
    page.evaluate(
      async ({ key, path }) => {
        const item = feeds.itemsOf(feeds.db, key).find(({ link }) => link?.endsWith(path))!
        const stored = feeds.peekArticleText(item)?.lines[0]
        const found = await feeds.articleText(feeds.db, item)
        return [stored, found.ok ? found.content.lines[0] : found.failure]
      },
      { key, path },
    )

  await context.setOffline(true)
  expect(await read('sea/typhoon')).toEqual([undefined, 'offline'])
  await context.setOffline(false)
  expect(await read('sea/typhoon')).toEqual([undefined, firstLine])
  expect(await read('drafts/typhoon')).toEqual([undefined, 'closed'])

  await open(page)
  await context.setOffline(true)
  expect(await read('sea/typhoon')).toEqual([firstLine, firstLine])
})
