import { logReason } from '@/core/net/net-error'
import { useNotice } from '@/core/state/notice'
import { documents } from '@/platform/documents'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'
import { pause } from '@/platform/pause'

const EXPORTING = '正在保存…'
export const EXPORT_FAILED = '没导出成功，再试一次'

/** In which the notice shows: what a large library holds takes seconds to gather. */
const BREATH_MS = 50

/** Runs an export, which gives the text that tells the user about it, or an empty one. */
export async function runExport(work: () => Promise<string>): Promise<void> {
  const { show, clear } = useNotice.getState()
  show(EXPORTING)
  const { notice } = useNotice.getState()
  try {
    await pause(BREATH_MS)
    const text = await work()
    if (text) show(text)
    else if (notice) clear(notice.id)
  } catch (error) {
    console.warn('[Tavolin] 没导出成：', logReason(error))
    show(EXPORT_FAILED)
  }
}

/** Control characters, which come from feeds and which no XML file may hold. */
const UNPRINTABLE = /[^\t\n\r -~\xa0-\ufffd]/g

/** Hands a text to the user as a file. False when they don't take it. */
export async function exportFile(name: string, text: string, mimeType: string): Promise<boolean> {
  const path = `${placePath('cache/exports')}/${encodeURIComponent(name)}`
  await files.write(path, text.replace(UNPRINTABLE, ''))
  return documents.share(path, mimeType)
}
