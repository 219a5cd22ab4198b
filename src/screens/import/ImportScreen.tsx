import { useLayoutEffect } from 'react'
import { useScene } from '@/core/state/frozen'
import type { ImportReport } from '@/feeds/opml/import-report'
import { retryImported, useImportRun } from '@/feeds/opml/import-run'
import { liveImportView } from '@/feeds/opml/import-view'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { CodeGate } from '@/ui/pages/code-gate'
import { type ImportCode, ImportPage } from './ImportPage'

/** Only developers see the designed page. */
const { DemoImport }: Partial<typeof import('./demo/DemoImport')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoImport') : {}

/** What came of bringing subscriptions over from another app. */
export function ImportScreen() {
  const requested = useRequestedCode('import')
  const { from } = usePageParams<{ from?: string }>()
  const code = from === 'others' ? 'H51b' : 'H51'
  const isScene = useScene()
  return (
    <CodeGate code={code} requested={requested}>
      {isScene && DemoImport ? <DemoImport code={code} /> : <LiveImport code={code} />}
    </CodeGate>
  )
}

function LiveImport({ code }: { code: ImportCode }) {
  const run = useImportRun()
  useLayoutEffect(() => {
    const report = keptOverReload<ImportReport>('import')
    if (report) useImportRun.setState(last => (last.progress ? last : { report }))
  }, [])
  // One that still runs goes on by itself.
  useKeepOverReload('import', run.progress ? null : run.report)
  return <ImportPage code={code} {...liveImportView(run)} onRetry={retryImported} />
}
