import { useLayoutEffect } from 'react'
import type { ImportReport } from '@/feeds/opml/import-report'
import { retryImported, useImportRun } from '@/feeds/opml/import-run'
import { liveImportView } from '@/feeds/opml/import-view'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { ImportPage } from './ImportPage'

/** The result of importing subscriptions from another app. */
export function ImportScreen() {
  const run = useImportRun()
  useLayoutEffect(() => {
    const report = restoreAfterReload<ImportReport>('import')
    if (report) useImportRun.setState(last => (last.progress ? last : { report }))
  }, [])
  // A running import isn't stored, because it resumes by itself.
  usePersistAcrossReload('import', run.progress ? null : run.report)
  return <ImportPage {...liveImportView(run)} onRetry={retryImported} />
}
