import type { View } from 'react-native'
import { download, openFile } from '@/platform/documents/browser-file'
import { files } from '@/platform/files/index.web'
import { placePath } from '@/platform/files/places'
import type { Pictures } from './types'

const OPTIONS = {
  type: 'png',
  dpr: 1,
  reconcile: true,
  // In Firefox a word's box comes out a hair narrower than the word, which would end in "…".
  excludeStyleProps: /^text-overflow$/,
} as const

async function draw(view: View): Promise<Blob> {
  const { snapdom } = await import('@zumer/snapdom')
  // In a browser a view is its element.
  return snapdom.toBlob(view as unknown as HTMLElement, OPTIONS)
}

export const pictures: Pictures = {
  // Screens have odd ratios, which would leave an edge of the picture empty.
  pixelRatio: () => 1,
  prepare(view) {
    // Keeps the fonts at hand. What fails here is told when the picture is taken.
    draw(view).catch(() => {})
  },
  async take(view) {
    const picture = await draw(view)
    const path = `${placePath('cache/pictures')}/Tavolin-${Date.now()}.png`
    await files.write(path, new Uint8Array(await picture.arrayBuffer()))
    return path
  },
  async keep(path) {
    download(await openFile(path, 'image/png'))
    return true
  },
}
