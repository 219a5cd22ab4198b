import { readFile } from 'node:fs/promises'
import { expect, type Page, test } from '@playwright/test'

/** The share of pixels that two PNGs don't have in common; 1 when their sizes differ. */
const differenceOf = (page: Page, pictures: Buffer[]) =>
  page.evaluate(
    async sources => {
      const pixels = await Promise.all(
        sources.map(async source => {
          const image = await createImageBitmap(await (await fetch(source)).blob())
          const context = new OffscreenCanvas(image.width, image.height).getContext('2d')
          context?.drawImage(image, 0, 0)
          return context?.getImageData(0, 0, image.width, image.height).data ?? []
        }),
      )
      const [one = [], other = []] = pixels
      if (one.length !== other.length) return 1
      const isSame = (value: number, index: number) => Math.abs(value - (other[index] ?? 0)) < 64
      return 1 - Array.from(one).filter(isSame).length / one.length
    },
    pictures.map(picture => `data:image/png;base64,${picture.toString('base64')}`),
  )

test('a picture shows what its view shows, in the same face, and is downloaded to be kept', async ({
  page,
}) => {
  await page.goto('/dev/platform')
  await page.getByTestId('lab-ready').waitFor()
  await page.evaluate(async () => {
    await lab.files.load()
    const view = document.createElement('div')
    view.id = 'card'
    view.style.cssText =
      "width: 140px; height: 60px; background: #fbf7ef; color: #d22; font: 40px 'TavolinSerifJP-SemiBold'"
    view.textContent = '日本語'
    document.body.append(view)
    view.getBoundingClientRect()
    await document.fonts.ready
  })
  const card = page.locator('#card')

  const downloading = page.waitForEvent('download')
  await card.evaluate(async view => lab.pictures.keep(await lab.pictures.take(view as never)))
  const picture = await downloading
  expect(picture.suggestedFilename()).toMatch(/^Tavolin.*\.png$/)
  const kept = await readFile(await picture.path())
  expect(await differenceOf(page, [kept, await card.screenshot()])).toBeLessThan(0.01)
})
