import type { Page } from '@playwright/test'

/** Returns the share of pixels in which two PNGs clearly differ, or 1 if their sizes differ. */
export const differenceOf = (page: Page, pictures: Buffer[]) =>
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
      let different = 0
      for (let i = 0; i < one.length; i++) if (Math.abs(one[i]! - other[i]!) >= 64) different++
      return different / one.length
    },
    pictures.map(picture => `data:image/png;base64,${picture.toString('base64')}`),
  )
