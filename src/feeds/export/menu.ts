import type { MoreItem } from '@/ui/kit/overlays/more-menu'
import { exportOpml } from '../opml/export-opml'
import { exportSavedToAnki } from './anki'
import { EXPORT_DATA_TIP, exportLocalData } from './data-file'
import { runExport } from './run-export'

/** Menu entries that export the user's data as files. */
export const exportMenu = (): MoreItem[] => [
  { label: '导出 OPML', icon: 'download', run: () => void runExport(exportOpml) },
  { label: '导出单词到 Anki', icon: 'download', run: () => void runExport(exportSavedToAnki) },
  {
    label: '导出数据',
    tip: EXPORT_DATA_TIP,
    icon: 'download',
    run: () => void runExport(exportLocalData),
  },
]
