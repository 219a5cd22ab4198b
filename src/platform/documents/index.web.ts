import { files } from '@/platform/files/index.web'
import { copyToCache } from './copy-to-cache'
import type { Documents, PickOptions } from './types'

export const documents: Documents = {
  async pick(options = {}) {
    const picked = await askForFiles(options)
    return picked && copyToCache(picked, (file, path) => files.write(path, file))
  },
  async share(path, mimeType) {
    const file = await openFile(path, mimeType)
    if (navigator.canShare?.({ files: [file] })) {
      try {
        await navigator.share({ files: [file] })
        return true
      } catch (error) {
        if (error instanceof DOMException && error.name === 'AbortError') return false
        // Refused, for instance because the tap was too long ago: a download needs no tap.
      }
    }
    download(file)
    return true
  },
}

function askForFiles({ types = [], multiple = false }: PickOptions): Promise<File[] | null> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = types.join()
  input.multiple = multiple
  return new Promise(resolve => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve(null)
    input.click()
  })
}

async function openFile(path: string, type: string): Promise<File> {
  const { url, release } = await files.openUrl(path)
  try {
    const content = await (await fetch(url)).blob()
    return new File([content], decodeURIComponent(path.slice(path.lastIndexOf('/') + 1)), { type })
  } finally {
    release()
  }
}

function download(file: File) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  // The browser reads it a little later, and says nothing when it is done.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
