import type { Db } from '@/core/db/database'
import { isDiskFull } from '@/core/files/disk-full'
import { logReason } from '@/core/net/net-error'
import { documents } from '@/platform/documents'
import type { BookImport, ImportFailure } from './import-books'

/** Messages for files that couldn't be imported. */
export const IMPORT_FAIL: Record<ImportFailure, string> = {
  format: '不认识的格式',
  pdf: 'PDF 暂时不支持',
  drm: '有版权保护，打不开',
  empty: '里面没有文字（可能是扫描版）',
  broken: '文件坏了',
  large: '文件太大',
  read: '读不出来',
  encoding: '这种编码手机上读不了，先转成 UTF-8',
  space: '手机空间不够，清出一些再试',
}

/** Lets the user pick and import e-books. Returns null if they pick none. */
export async function pickAndImportBooks(
  db: Db,
  onChosen?: () => void,
): Promise<BookImport | null> {
  try {
    const picked = await documents.pick({ multiple: true, onChosen })
    if (!picked?.length) return null
    // Few users need the parsers, so they are loaded on demand.
    const { importBooks } = await import('./import-books')
    return await importBooks(db, picked)
  } catch (error) {
    console.warn('[Tavolin] 电子书没导进来：', logReason(error))
    return { added: [], failed: [{ name: '', reason: isDiskFull(error) ? 'space' : 'read' }] }
  }
}
