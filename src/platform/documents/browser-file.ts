import { files } from '@/platform/files/index.web'

/** A file of the app as the browser's own functions take it. */
export async function openFile(path: string, type?: string): Promise<File> {
  const { url, release } = await files.openUrl(path)
  try {
    const content = await (await fetch(url)).blob()
    return new File([content], decodeURIComponent(path.slice(path.lastIndexOf('/') + 1)), { type })
  } finally {
    release()
  }
}

export function download(file: File): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  // The browser reads it a little later, and says nothing when it is done.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
