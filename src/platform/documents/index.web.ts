import { clipboard } from '@/platform/clipboard/index.web'
import { files } from '@/platform/files/index.web'
import { download, openFile } from './browser-file'
import { copyToCache } from './copy-to-cache'
import type { Documents, PickOptions } from './types'

export const documents: Documents = {
  async pick(options = {}) {
    const picked = await askForFiles(options)
    if (!picked) return null
    options.onChosen?.()
    return copyToCache(picked, (file, path) => files.write(path, file))
  },
  async share(path, mimeType) {
    const file = await openFile(path, mimeType)
    if (navigator.canShare?.({ files: [file] })) {
      try {
        await navigator.share({ files: [file] })
        return true
      } catch (error) {
        if (error instanceof DOMException && error.name === 'AbortError') return false
        // The browser refused, for instance because the tap was too long ago. A download needs no
        // tap.
      }
    }
    download(file)
    return true
  },
  async shareText(text) {
    try {
      await navigator.share({ text })
      return 'shared'
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return 'cancelled'
      // The browser has no share sheet, or none without a recent tap.
    }
    if (await clipboard.write(text)) return 'copied'
    throw new Error('the browser can neither share nor copy the text')
  },
}

function askForFiles({ types = [], multiple = false }: PickOptions): Promise<File[] | null> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = types.join()
  input.multiple = multiple
  input.hidden = true
  // iOS may never report the choice for an input outside the document.
  document.body.append(input)
  return new Promise<File[] | null>(resolve => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve(null)
    input.click()
  }).finally(() => input.remove())
}
