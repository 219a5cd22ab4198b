import { logReason } from '@/core/net/net-error'
import { useNotice } from '@/core/state/notice'
import { documents } from '@/platform/documents'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'
import { pause } from '@/platform/pause'

export const EXPORT_FAILED = '没导出成功，再试一次'

/** In which the menu closes: what a large library holds takes seconds to gather. */
const BREATH_MS = 50

/** Runs an export, which gives the text that tells the user about it, or an empty one. */
export async function runExport(work: () => Promise<string>): Promise<void> {
  const { show } = useNotice.getState()
  try {
    await pause(BREATH_MS)
    const text = await work()
    if (text) show(text)
  } catch (error) {
    console.warn('[Tavolin] 没导出成：', logReason(error))
    show(EXPORT_FAILED)
  }
}

/** Control characters, which come from feeds and which no XML file may hold. */
const UNPRINTABLE = /(?![\t\n\r])[\p{Cc}\ufffe\uffff]/gu

export const printable = (text: string): string => text.replace(UNPRINTABLE, '')

/** Hands a text to the user as a file. False when they don't take it. */
export async function exportFile(name: string, text: string, mimeType: string): Promise<boolean> {
  const path = `${placePath('cache/exports')}/${encodeURIComponent(name)}`
  await files.write(path, printable(text))
  return documents.share(path, mimeType)
}
