import { useState } from 'react'
import { type ImportReport, moveToSubscribed } from '@/feeds/opml/import-report'
import { importView } from '@/feeds/opml/import-view'
import { useDemo } from '@/scenes/demo'
import { ImportPage, useImportCode } from '../ImportPage'

/** The result of a made-up import. */
export function DemoImport() {
  const code = useImportCode()
  const demoReport = useDemo(({ importReport }) => importReport)
  const [report, setReport] = useState<ImportReport>(demoReport)
  return (
    <ImportPage
      heading="导入结果"
      view={importView(report, code === 'H51' ? 'apple' : 'others')}
      onRetry={(outcome, index) => setReport(moveToSubscribed(report, outcome, index))}
    />
  )
}
