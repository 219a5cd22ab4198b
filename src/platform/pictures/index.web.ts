import type { View } from 'react-native'
import { download, openFile } from '@/platform/documents/browser-file'
import { files } from '@/platform/files/index.web'
import { storageUri } from '@/platform/files/storage-paths'
import type { Pictures } from './types'

const OPTIONS = {
  type: 'png',
  dpr: 1,
  reconcile: true,
  // Firefox makes a word's box slightly narrower than the word, which would then end in "…".
  excludeStyleProps: /^text-overflow$/,
} as const

async function draw(view: View): Promise<Blob> {
  const { snapdom } = await import('@zumer/snapdom')
  // In a browser, a view is its DOM element.
  return snapdom.toBlob(view as unknown as HTMLElement, OPTIONS)
}

export const pictures: Pictures = {
  // Screens have fractional ratios, which would leave an empty edge in the picture.
  pixelRatio: () => 1,
  prepare(view) {
    // Loads the fonts into the cache. `take` reports any error.
    draw(view).catch(() => {})
  },
  async take(view) {
    const picture = await draw(view)
    const path = `${storageUri('cache/pictures')}/Tavolin-${Date.now()}.png`
    await files.write(path, new Uint8Array(await picture.arrayBuffer()))
    return path
  },
  async save(path) {
    download(await openFile(path, 'image/png'))
    return true
  },
}
