import { openLab } from './open-lab'
import { expect, test } from './test'

const DICTIONARY = '**/ipadic.*.dat'

test.beforeEach(({ page }) => openLab(page, 'tokenizer'))

const readLine = () =>
  tokenizer
    .tokenizeLines(['昨日食べすぎちゃって'])
    .then(({ tokens }) => tokens[0]?.map(token => `${token.surface} ${token.reading}`).join('、'))
    .catch(error => error.message)

test('the dictionary is served with the app', async ({ page }) => {
  expect(await page.evaluate(readLine)).toBe(
    '昨日 きのう、食べ たべ、すぎ すぎ、ちゃっ ちゃっ、て て',
  )
})

test('a dictionary that couldn’t be loaded is loaded again for the next line', async ({ page }) => {
  const failures = [{ status: 503 }, { status: 200, body: '<!doctype html>' }]
  for (const failure of failures) {
    await page.route(DICTIONARY, route => route.fulfill(failure), { times: 1 })
    expect(await page.evaluate(readLine)).toBe('分词词典加载失败：ipadic.dat')
  }
  expect(await page.evaluate(readLine)).toContain('きのう')
})
