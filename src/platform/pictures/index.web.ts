import { download, openFile } from '@/platform/documents/browser-file'
import { files } from '@/platform/files/index.web'
import type { Pictures } from './types'

export const pictures: Pictures = {
  async take(view) {
    const { snapdom } = await import('@zumer/snapdom')
    // In a browser a view is its element.
    const picture = await snapdom.toBlob(view as unknown as HTMLElement, { type: 'png' })
    const path = `${files.cacheDir}/pictures/Tavolin-${Date.now()}.png`
    await files.write(path, new Uint8Array(await picture.arrayBuffer()))
    return path
  },
  async keep(path) {
    download(await openFile(path, 'image/png'))
    return true
  },
}
